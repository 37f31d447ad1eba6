import { peltraClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { openCityPage } from '#/together/location/routes';
import { showTextToast } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { type ClubForm, emptyClubForm, findMissing } from './clubForm';

export class ClubFoundingModel extends BaseViewModel {
  form = emptyClubForm;
  /** There is a new club, and the person acts for it. */
  isFounded = false;
  /** Since an attempt without an answer: a newer club is its work. */
  private olderClubIds: readonly string[] | undefined;
  private readonly leaving = new AbortController();

  constructor() {
    super();
    this.track(() => this.leaving.abort());
  }

  readonly change = (changes: Partial<ClubForm>): void => {
    this.form = { ...this.form, ...changes };
    this.notify();
  };

  readonly pickLogo = async (): Promise<void> => {
    const [logo] = await uploadPickedPictures('avatar', { signal: this.leaving.signal });
    if (logo) this.change({ logo });
  };

  readonly pickCity = async (): Promise<void> => {
    const city = await openCityPage();
    if (city?.name) this.change({ city });
  };

  readonly submit = async (): Promise<void> => {
    const { form, isFounded } = this;
    if (isFounded) return;
    const missing = findMissing(form);
    if (missing) return showTextToast(missing);

    const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
    const { state, data: clubId, message } = await wrapAsViewState(this.foundClub(ownId));
    if (ownId) tellChange('person', ownId);
    if (state !== 'success') return showTextToast(message || '创建失败，请重试');

    // Nobody waits for it: the club is there, whatever comes of this.
    void getService(UserStateService).actForNewClub(clubId);
    tellChange('club', clubId);
    this.isFounded = true;
    this.notify();
  };

  /** The request has no id of its own: without an answer the club may be there all the same. */
  private async foundClub(ownId: string): Promise<string> {
    const { form, olderClubIds } = this;
    const ownClubIds = await listOwnClubs(ownId);
    const lostId = olderClubIds && ownClubIds.find((id) => !olderClubIds.includes(id));
    if (lostId) return lostId;
    try {
      const { clubId } = await peltraClient().callApplyClub(
        {
          logoId: form.logo.objectId,
          name: form.name.trim(),
          regionCode: form.city?.division?.code,
          cellphone: form.cellphone.trim(),
        },
        { timeoutMs: maxOnceOnlyMs },
      );
      return clubId;
    } catch (error) {
      if (!isRefusal(error)) this.olderClubIds ??= ownClubIds;
      throw error;
    }
  }
}

async function listOwnClubs(stuffId: string): Promise<string[]> {
  const { stuffClubs } = await peltraClient().callListStuffClubs({ stuffId });
  return stuffClubs.filter(({ role }) => role === ClubStuffRole.BOSS).map(({ clubId }) => clubId);
}
