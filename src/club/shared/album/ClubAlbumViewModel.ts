/*
 * Loads a club's photos page by page: the paged base class asks for a page with a cursor and a
 * limit, and the exported function turns the backend's answer into one. That function needs no
 * view model.
 */
import { peltraClient } from '#/data/clients';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';

/** The photos in a club's album, newest first. */
export class ClubAlbumViewModel extends CursorPagedViewModel<ObjectInfo> {
  constructor(private readonly clubId: string) {
    super();
  }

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
  // An element without an `object` is dropped, so three elements with one gap give two items;
  // `total` stays as the backend sent it.
  return { items: elements.flatMap(({ object }) => object ?? []), nextCursor, total };
}
