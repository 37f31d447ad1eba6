/*
 * Loads a club's photos page by page and carries out the uploads and deletions of its staff. An
 * upload runs in two phases: the picked files are stored first, then their object ids are added to
 * the album, so the second phase can be repeated alone. Deleting works on the selected ids, which
 * are replaced as a whole and never changed in place. An abort signal, shared by both upload
 * phases, records that the user has left.
 */
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { tellChange } from '#/services/changes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { fetchClubPhotos } from '../shared/album/ClubAlbumViewModel';
import { ManagedListViewModel } from '../shared/managed/ManagedListViewModel';

const maxPhotosAtOnce = 9;

/** The photos of a club, for its staff. */
export class ClubMomentsManageViewModel extends ManagedListViewModel<ObjectInfo> {
  selectedIds: ReadonlySet<string> = new Set();
  private readonly leaving = new AbortController();

  /**
   * The abort is registered as a tracked cleanup. Its signal ends the picking and uploading, and
   * later keeps addToAlbum from opening a dialog.
   */
  constructor(clubId: string) {
    super(clubId);
    this.track(() => this.leaving.abort());
  }

  override toggleEditing(): void {
    // Entering and leaving the editing mode both start with nothing selected, so a later deletion
    // can't include ticks from an earlier session.
    this.selectedIds = new Set();
    super.toggleEditing();
  }

  toggleSelected(id: string): void {
    // Drops the id if it is there, which also gives the result for deselecting. With a and b
    // selected, toggling b leaves a; toggling c gives a, b, c.
    const others = [...this.selectedIds].filter((selected) => selected !== id);
    this.select(this.selectedIds.has(id) ? others : [...others, id]);
  }

  readonly uploadPhotos = async (): Promise<void> => {
    const { signal } = this.leaving;
    const options = { signal, source: 'gallery', maxCount: maxPhotosAtOnce } as const;
    const uploads = await uploadPickedPictures('club_album', options);
    // An empty result means there is nothing to add, so no request is sent and no loading toast
    // appears.
    if (uploads.length > 0) await this.addToAlbum(uploads.map(({ objectId }) => objectId));
  };

  readonly deleteSelected = async (): Promise<void> => {
    // Holds on to the set from before the dialog. Since selections are replaced and not mutated,
    // the request and the local removal both use exactly the ids that were confirmed.
    const { selectedIds } = this;
    if (selectedIds.size === 0) return;
    if ((await showConfirmDialog('确认删除选中的照片吗')) !== 'right') return;
    const request = { objectIds: [...selectedIds] };
    const deletion = this.change(
      (options) => peltraClient().callDeleteClubAlbumElement(request, options),
      () => this.removeItems(({ id }) => selectedIds.has(id)),
    );
    await showLoadingWhile('删除中...', deletion);
    const shown = this.viewState.data?.items ?? [];
    // Keeps only the ids that are both still listed and still selected. After a successful
    // deletion the deleted ones drop out; if the photos are still listed after a failure, they
    // stay ticked for another try.
    this.select(shown.flatMap(({ id }) => (this.selectedIds.has(id) ? id : [])));
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<ObjectInfo>> {
    const { clubId } = this;
    const photos = fetchClubPhotos(clubId, cursor, limit);
    // A cursor means a later page, and the permission request below is needed for the first page
    // only.
    if (cursor) return photos;
    // Only the staff may list managers. For others this request fails before they upload anything.
    const request = { clubId, role: ClubStuffRole.MANAGER };
    // Both requests run at once, and a failure of either rejects the whole page. The list of
    // managers itself is dropped; only its success matters.
    const [page] = await Promise.all([photos, peltraClient().callListClubStuffs(request)]);
    return page;
  }

  /** On a failure, offers a retry with the uploaded files, so that they needn't be chosen again. */
  private async addToAlbum(objectIds: readonly string[]): Promise<void> {
    const { clubId } = this;
    const elements = objectIds.map((objectId) => ({ objectId }));
    const options = { clubId, timeoutMs: onceOnlyTimeoutMs };
    const call = peltraClient().callUpdateClubAlbum({ elements }, options);
    // Wrapping turns a failure into a state, so the steps below run after a failed call as well.
    const adding = this.whileSubmitting(wrapAsViewState(call));
    const { state, message } = await showLoadingWhile('上传中...', adding);
    // Told on failure too, because the server may have saved the photos although its answer never
    // came.
    tellChange('club', clubId);
    // Started before the state is looked at, since both outcomes need a fresh list. Only the
    // failure path waits for it.
    const refreshing = this.refresh();
    // The photos are saved: nothing is lost if the user leaves before the list is there.
    if (state === 'success') return;
    await refreshing;
    if (this.leaving.signal.aborted) return;
    // If only the answer was lost, the photos are in the album.
    const shownIds = new Set(this.viewState.data?.items.map(({ id }) => id));
    // Every id has to be there: if 2 of 3 uploaded photos are listed, the user is still asked.
    // Without list data the set is empty, which leads to the question as well.
    if (objectIds.every((id) => shownIds.has(id))) return;
    const answer = await showConfirmDialog('照片还没有上传成功', {
      message,
      confirmText: '再试一次',
    });
    if (answer === 'right') await this.addToAlbum(objectIds);
  }

  /**
   * Replaces the set and notifies, so views that compare the old and new selection see a different
   * object.
   */
  private select(ids: readonly string[]): void {
    this.selectedIds = new Set(ids);
    this.notify();
  }
}
