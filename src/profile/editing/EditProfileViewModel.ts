/*
 * Loads the profile for the edit page and saves changes to it. The public save functions differ
 * only in their request and in how the answer changes the profile; the private save does the rest,
 * from the loading toast to the new view state. Its boolean result tells the input sheets whether
 * the change was accepted.
 */
import { clone } from '@bufbuild/protobuf';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import {
  type GetProfileV2Response,
  GetProfileV2ResponseSchema,
} from '#/proto/gen/peltra/profile_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import {
  fetchOwnProfile,
  type ProfileChanges,
  updateProfessionInfo,
  updateProfile,
} from '../profileRepository';

/** The user's own profile. Each field is saved on its own. */
export class EditProfileViewModel extends PagedListViewModel<GetProfileV2Response> {
  /**
   * Aborted on disposal, so a headshot upload doesn't go on after the page is left.
   */
  private readonly leaving = new AbortController();

  constructor() {
    super();
    this.track(() => this.leaving.abort());
  }

  protected load(): Promise<GetProfileV2Response> {
    return fetchOwnProfile();
  }

  readonly saveField = (changes: ProfileChanges): Promise<boolean> =>
    this.save(updateProfile(changes), (profile, { base }) => {
      // Takes the whole base from the answer, not just the field that was sent, so the page shows
      // what the backend holds.
      profile.base = base;
    });

  readonly saveCoachText = (info: { name: string } | { label: string }): Promise<boolean> =>
    this.save(wrapAsViewState(updateProfessionInfo(info)), ({ professionInfo }) => {
      // This answer isn't used: the texts just sent are copied into the profile.
      if (professionInfo) Object.assign(professionInfo, info);
    });

  readonly changeHeadshot = async (): Promise<void> => {
    const [upload] = await uploadPickedPictures('avatar', { signal: this.leaving.signal });
    // No upload means that there is nothing to save, such as when no picture was picked.
    if (!upload) return;
    const { objectId: headshotObjectId, remoteUrl } = upload;
    const saving = wrapAsViewState(updateProfessionInfo({ headshotObjectId }));
    await this.save(saving, ({ professionInfo }) => {
      // The backend gets the object id, while the page needs an address to show the picture.
      if (professionInfo) professionInfo.headshotUrl = remoteUrl;
    });
  };

  private async save<Answer>(
    saving: Promise<ViewState<Answer>>,
    change: (profile: GetProfileV2Response, answer: Answer) => void,
  ): Promise<boolean> {
    const answer = await showLoadingWhile('更新中...', saving);
    await awaitViewStateWithToast(answer, (data) => {
      // Without a loaded profile there is nothing to change on screen. The result is still true,
      // as the save itself succeeded.
      if (this.viewState.state !== 'success') return;
      // Changes a copy, so the profile that is already on display isn't altered under its readers.
      const profile = clone(GetProfileV2ResponseSchema, this.viewState.data);
      change(profile, data);
      this.setViewStateSuccess(profile);
      showTextToast('更新成功');
    });
    // The answer may have been lost after a success.
    if (answer.state === 'failed') await this.refreshQuietly();
    return answer.state === 'success';
  }
}
