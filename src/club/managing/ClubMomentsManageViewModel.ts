import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { tellChange } from '#/services/changes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { hideLoadingToast, showLoadingToast } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { ClubAlbumViewModel } from '../shared/album/ClubAlbumViewModel';

const mostAtOnce = 9;

/** A club's photos in the hands of those who run it. */
export class ClubMomentsManageViewModel extends ClubAlbumViewModel {
  isEditing = false;
  selectedIds: ReadonlySet<string> = new Set();
  private readonly leaving = new AbortController();

  constructor(clubId: string) {
    super(clubId);
    this.track(() => this.leaving.abort());
  }

  readonly toggleEditing = (): void => {
    this.isEditing = !this.isEditing;
    this.select([]);
  };

  toggleSelected(id: string): void {
    const others = [...this.selectedIds].filter((selected) => selected !== id);
    this.select(this.selectedIds.has(id) ? others : [...others, id]);
  }

  readonly uploadPhotos = async (): Promise<void> => {
    const { clubId } = this;
    const { signal } = this.leaving;
    const options = { signal, source: 'gallery', maxCount: mostAtOnce } as const;
    const uploads = await uploadPickedPictures('club_album', options);
    if (uploads.length === 0) return;
    showLoadingToast({ message: '上传中...' });
    const elements = uploads.map(({ objectId }) => ({ objectId }));
    const call = wrapAsViewState(peltraClient().callUpdateClubAlbum({ elements }, { clubId }));
    await awaitViewStateWithToast(call, () => tellChange('club', clubId));
    await this.refresh();
    hideLoadingToast();
  };

  readonly deleteSelected = async (): Promise<void> => {
    const { clubId, selectedIds } = this;
    if (selectedIds.size === 0) return;
    if ((await showConfirmDialog('确认删除选中的照片吗')) !== 'right') return;
    showLoadingToast({ message: '删除中...' });
    const request = { objectIds: [...selectedIds] };
    const call = wrapAsViewState(peltraClient().callDeleteClubAlbumElement(request, { clubId }));
    await awaitViewStateWithToast(call, () => {
      tellChange('club', clubId);
      this.removeItems(({ id }) => selectedIds.has(id));
      this.select([]);
    });
    hideLoadingToast();
  };

  protected override async fetchPage(
    cursor: string,
    limit: number,
  ): Promise<FetchedPage<ObjectInfo>> {
    if (cursor) return super.fetchPage(cursor, limit);
    // Everybody may look at an album, but only those who run the club may list its managers: whoever
    // doesn't is told so here, and not after an upload.
    const request = { clubId: this.clubId, role: ClubStuffRole.MANAGER };
    const [page] = await Promise.all([
      super.fetchPage(cursor, limit),
      peltraClient().callListClubStuffs(request),
    ]);
    return page;
  }

  private select(ids: readonly string[]): void {
    this.selectedIds = new Set(ids);
    this.notify();
  }
}
