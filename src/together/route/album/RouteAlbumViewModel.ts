/*
 * Holds the pages of a route's photos and takes new ones from the gallery into the album. This has
 * two steps: the files are uploaded first, which gives object ids, and each id is then added to
 * the route by a request of its own. Afterwards the model announces the change of the route,
 * refreshes the list and offers a retry for the ids that failed. The upload and the retry share
 * one abort signal.
 */
import { routeClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import type { ListMediaResponse } from '#/proto/gen/route_pb';
import { tellChange } from '#/services/changes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import type { RouteAlbumArgs } from '../routes';
import { findNewPhotos } from '../shared/adding/findNewPhotos';

const maxPhotosAtOnce = 9;

/** The photos that people have taken on a route, newest first. */
export class RouteAlbumViewModel extends CursorPagedViewModel<ObjectInfo> {
  isUploading = false;
  protected override readonly pageSize = 30;
  private readonly leaving = new AbortController();

  constructor(private readonly args: RouteAlbumArgs) {
    super();
    this.track(() => this.leaving.abort());
  }

  /**
   * A first page that comes with the arguments is shown without a request. Its cursor is kept, so
   * that paging can go on from there.
   */
  override onStart(): void {
    const { firstPage } = this.args;
    if (firstPage) {
      this.setViewStateSuccess({ ...readPage(firstPage), loadFailed: false, loadingMore: false });
    } else super.onStart();
  }

  /** Resolves with false if the user has chosen no photos. */
  readonly uploadPhotos = async (): Promise<boolean> => {
    const { signal } = this.leaving;
    const uploads = await uploadPickedPictures('route_media', {
      signal,
      source: 'gallery',
      maxCount: maxPhotosAtOnce,
      onStart: () => this.setUploading(true),
    });
    // addPhotos takes the flag down when it is done. Without uploads it isn't called, so the flag
    // must be taken down here.
    if (uploads.length > 0) await this.addPhotos(uploads.map(({ objectId }) => objectId));
    else this.setUploading(false);
    return uploads.length > 0;
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<ObjectInfo>> {
    const { routeId } = this.args;
    return readPage(await routeClient().callListMedia({ routeId, pagination: { cursor, limit } }));
  }

  /** Adds uploaded photos to the album. A retry sends only the failed ones and needs no new upload. */
  private async addPhotos(objectIds: readonly string[], isRetry = false): Promise<void> {
    const { routeId } = this.args;
    // A rejection becomes a state here, so one failed photo doesn't reject Promise.all and its id
    // stays known. If the second of three photos fails, there are three answers, and the retry
    // gets the second id alone.
    const add = async (objectId: string) => {
      const adding = addPhoto(routeId, objectId, isRetry);
      return { objectId, ...(await wrapAsViewState(adding)) };
    };
    this.setUploading(true);
    const adding = this.whileSubmitting(Promise.all(objectIds.map(add)));
    const answers = await showLoadingWhile('上传中...', adding);
    this.setUploading(false);
    // Needed after a partial failure too, because the other photos may already be in the album.
    tellChange('route', routeId);
    await this.refreshQuietly();
    const failures = answers.filter(({ state }) => state !== 'success');
    if (failures.length === 0 || this.leaving.signal.aborted) return;
    const answer = await showConfirmDialog(`${failures.length}张照片还没有放进影集`, {
      message: failures[0]?.message,
      confirmText: '再试一次',
    });
    // The dialog comes back after each round that leaves failures. The rounds end when none are
    // left, the user declines or the signal has fired.
    if (answer !== 'right') return;
    await this.addPhotos(
      failures.map(({ objectId }) => objectId),
      true,
    );
  }

  private setUploading(isUploading: boolean): void {
    this.isUploading = isUploading;
    this.notify();
  }
}

/** Rejects only if the photo really isn't in the album, since a failed request may have arrived. */
async function addPhoto(routeId: string, objectId: string, isRetry: boolean): Promise<void> {
  const isMissing = async () => (await findNewPhotos(routeId, [objectId])).length > 0;
  // An earlier request may have arrived after its check, and a second one would add the photo
  // twice. The first attempt saves this lookup.
  if (isRetry && !(await isMissing())) return;
  try {
    await routeClient().callCreateMedia({ routeId, objectId }, { timeoutMs: onceOnlyTimeoutMs });
  } catch (error) {
    // If this check fails as well, its own error is thrown, and the photo counts as failed.
    if (await isMissing()) throw error;
  }
}

/**
 * Entries without media are dropped, so a page can hold fewer items than were asked for.
 */
const readPage = ({ items, nextCursor }: ListMediaResponse): FetchedPage<ObjectInfo> => ({
  items: items.flatMap(({ media }) => media ?? []),
  nextCursor,
});
