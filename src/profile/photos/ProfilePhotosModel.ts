import { Lock } from '#/data/lock';
import { wrapAsViewState } from '#/data/viewState';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { fetchOwnProfile, updateProfileImages } from '../profileRepository';

export const mostPhotos = 20;

/** The person's photos in their order. The first one is the avatar, and stays until another is. */
export class ProfilePhotosModel extends BaseViewModel {
  private readonly leaving = new AbortController();
  /** Every change reads and sends the whole list, so the next one waits for the answer. */
  private readonly changes = new Lock();

  constructor(public images: readonly ObjectInfo[]) {
    super();
    this.track(() => this.leaving.abort());
  }

  readonly addPhoto = async (): Promise<void> => {
    if (this.images.length >= mostPhotos) {
      showTextToast(`最多可以添加${mostPhotos}张照片`);
      return;
    }
    const [upload] = await uploadPickedPictures('avatar', { signal: this.leaving.signal });
    if (upload) await this.changeOrder((ids) => [...ids, upload.objectId]);
  };

  async editPhoto({ id }: ObjectInfo): Promise<void> {
    const option = await showActionSheet(['设为头像', '删除']);
    if (option === undefined) return;
    const isSaved = await this.changeOrder((ids) => [
      // Another phone may have deleted it.
      ...(option === 0 && ids.includes(id) ? [id] : []),
      ...ids.filter((it) => it !== id),
    ]);
    if (isSaved) showTextToast('更新成功');
  }

  /** Shows what the backend answers, and nothing new before. */
  private changeOrder(arrange: (ids: string[]) => string[]): Promise<boolean> {
    return this.changes.run(async () => {
      if (this.isDisposed) return false;
      const saving = wrapAsViewState(this.save(arrange));
      const { state } = await awaitViewStateWithToast(showLoadingWhile('更新中...', saving));
      return state === 'success';
    });
  }

  /** Begins with what the backend has: another phone may have added a photo. */
  private async save(arrange: (ids: string[]) => string[]): Promise<void> {
    const ids = arrange(await this.readStoredIds());
    try {
      this.show(await updateProfileImages(ids));
    } catch (error) {
      // The answer may have been lost after the change was made.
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
