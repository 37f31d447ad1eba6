import { Lock } from '#/data/lock';
import { wrapAsViewState } from '#/data/viewState';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { fetchOwnProfile, updateProfileImages } from '../profileRepository';

export const mostPhotos = 20;

/** The person's photos in their order. The first one is the avatar, and stays until another is. */
export class ProfilePhotosModel extends BaseViewModel {
  private readonly leaving = new AbortController();
  /** Every change sends the whole list, so the next one must begin with the answer. */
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
    const first = option === 0 ? [id] : [];
    const isSaved = await this.changeOrder((ids) => [...first, ...ids.filter((it) => it !== id)]);
    if (isSaved) showTextToast('更新成功');
  }

  /** Shows what the backend answers, and nothing new before. */
  private changeOrder(arrange: (ids: string[]) => string[]): Promise<boolean> {
    return this.changes.run(async () => {
      if (this.isDisposed) return false;
      showLoadingToast({ message: '更新中...' });
      const answer = await wrapAsViewState(
        updateProfileImages(arrange(this.images.map(({ id }) => id))),
      );
      hideLoadingToast();
      await awaitViewStateWithToast(answer, (images) => this.show(images));
      if (answer.state === 'failed') await this.readStoredPhotos();
      return answer.state === 'success';
    });
  }

  /** The answer may have been lost after the change was made; the next one would undo it. */
  private async readStoredPhotos(): Promise<void> {
    const { data } = await wrapAsViewState(fetchOwnProfile());
    if (data) this.show(data.imgList);
  }

  private show(images: readonly ObjectInfo[]): void {
    this.images = images;
    this.notify();
  }
}
