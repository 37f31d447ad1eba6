import { peltraClient } from '#/data/clients';
import { mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';

/** The photos that a club shows of itself, newest first. */
export class ClubAlbumViewModel extends CursorPagedViewModel<ObjectInfo> {
  constructor(readonly clubId: string) {
    super();
  }

  readonly openPhoto = (photo: ObjectInfo, thumbnail?: Element): void => {
    const photos = this.viewState.data?.items ?? [];
    openMediaViewer(photos.map(mediaItemFromObjectInfo), photos.indexOf(photo), thumbnail);
  };

  protected fetchPage(cursor: string, limit: number): Promise<FetchedPage<ObjectInfo>> {
    return fetchClubPhotos(this.clubId, cursor, limit);
  }
}

export async function fetchClubPhotos(
  clubId: string,
  cursor: string,
  limit: number,
): Promise<FetchedPage<ObjectInfo>> {
  const request = { clubId, pagination: { cursor, limit } };
  const { elements, nextCursor, total } = await peltraClient().callGetClubAlbum(request);
  return { items: elements.flatMap(({ object }) => object ?? []), nextCursor, total };
}
