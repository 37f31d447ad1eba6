import { Lock } from '#/data/lock';
import { wrapAsViewState } from '#/data/viewState';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { fetchOwnProfile, updateProfileImages } from '../profileRepository';

export const maxPhotos = 20;

/** The user's photos in order. The first one is the avatar, which stays until the user chooses another one. */
export class ProfilePhotosModel extends BaseViewModel {
  private readonly leaving = new AbortController();
  /** Each change reads and writes the whole list, so changes run one after the other. */
  private readonly changes = new Lock();

  constructor(public images: readonly ObjectInfo[]) {
    super();
    this.track(() => this.leaving.abort());
  }

  readonly addPhoto = async (): Promise<void> => {
    if (this.images.length >= maxPhotos) {
      showTextToast(`最多可以添加${maxPhotos}张照片`);
      return;
    }
    const [upload] = await uploadPickedPictures('avatar', { signal: this.leaving.signal });
    if (upload) await this.changeOrder((ids) => [...ids, upload.objectId]);
  };

  async editPhoto({ id }: ObjectInfo): Promise<void> {
    const option = await showActionSheet(['设为头像', '删除']);
    if (option === undefined) return;
    const isSaved = await this.changeOrder((ids) => [
      // The photo may have been deleted on another phone.
      ...(option === 0 && ids.includes(id) ? [id] : []),
      ...ids.filter((it) => it !== id),
    ]);
    if (isSaved) showTextToast('更新成功');
  }

  /** Shows the new order when the backend has answered. */
  private changeOrder(arrange: (ids: string[]) => string[]): Promise<boolean> {
    return this.changes.run(async () => {
      if (this.isDisposed) return false;
      const saving = this.whileSubmitting(wrapAsViewState(this.save(arrange)));
      const { state } = await awaitViewStateWithToast(showLoadingWhile('更新中...', saving));
      return state === 'success';
    });
  }

  /** Reads the list first, since another phone may have changed it. */
  private async save(arrange: (ids: string[]) => string[]): Promise<void> {
    const ids = arrange(await this.readStoredIds());
    try {
      this.show(await updateProfileImages(ids));
    } catch (error) {
      // The answer may have been lost after a success.
      if ((await this.readStoredIds()).join() !== ids.join()) throw error;
    }
  }

  private async readStoredIds(): Promise<string[]> {
    const { imgList } = await fetchOwnProfile();
    this.show(imgList);
    return imgList.map(({ id }) => id);
  }

  private show(images: readonly ObjectInfo[]): void {
    this.images = images;
    this.notify();
  }
}
