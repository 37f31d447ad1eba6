/*
 * Loads and saves the editable information of one club. A change goes through `changeClub` and is
 * followed by a refresh, which runs `load` again and merges two backend answers into one object. A
 * new picture is uploaded first and then takes the same path with its object id.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type {
  GetClubContactResponse,
  GetClubInfoResponse,
  UpdateClubInfoRequestSchema,
} from '#/proto/gen/peltra/club_pb';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { changeClub } from '../shared/changeClub';

/** The editable information about a club. Each field is saved separately. */
export class ClubInfoEditViewModel extends PagedListViewModel<GetClubInfoResponse> {
  /**
   * Its signal goes to the picture upload alone. A save that has begun is not cancelled by it.
   */
  private readonly leaving = new AbortController();

  /** `clubId` is fixed, even if the user switches to another club meanwhile. */
  constructor(private readonly clubId: string) {
    super();
    this.track(() => this.leaving.abort());
  }

  /** Reloads the information after every attempt, also after a failed one. */
  readonly save = async (
    changes: MessageInitShape<typeof UpdateClubInfoRequestSchema>,
  ): Promise<boolean> => {
    const change = async () => {
      const hasChanged = await changeClub(this.clubId, (options) =>
        peltraClient().callUpdateClubInfo(changes, options),
      );
      // Awaited before the result is returned, so the loading notice covers the reload too.
      await this.refresh();
      return hasChanged;
    };
    return showLoadingWhile('更新中...', change());
  };

  readonly changePicture = async (field: 'logoId' | 'backgroundId'): Promise<void> => {
    // Takes the first upload only. If there is none, nothing is saved or reloaded.
    const [upload] = await uploadPickedPictures('avatar', { signal: this.leaving.signal });
    if (upload) await this.save({ [field]: upload.objectId });
  };

  protected async load(): Promise<GetClubInfoResponse> {
    const { clubId } = this;
    const client = peltraClient();
    // The info is required: if its request fails, the load fails. The contact is wrapped as a view
    // state, whose data may be missing.
    const [info, contact] = await Promise.all([
      client.callGetClubInfo({ clubId }),
      wrapAsViewState(client.callGetClubContact({ clubId })),
    ]);
    // `Object.assign` skips an undefined source, so without contact data the info stays as it
    // came.
    return Object.assign(info, contact.data && readContact(contact.data));
  }
}

/**
 * Picks two fields, so that others of the contact message, such as its `$typeName`, don't
 * overwrite those of the info.
 */
const readContact = ({ cellphone, weixinId }: GetClubContactResponse) => ({ cellphone, weixinId });
