/*
 * Loads the organisers of a brand page by page. The request lives in the exported fetchPartners,
 * so it can also be made without a view model.
 */
import { brandClient } from '#/data/clients';
import type { ListPartnersResponse_Item } from '#/proto/gen/brand_pb';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';

export type Partner = ListPartnersResponse_Item;

/** The organisers who work for a brand. */
export class ClubPartnersViewModel extends CursorPagedViewModel<Partner> {
  constructor(private readonly clubId: string) {
    super();
  }

  protected fetchPage(cursor: string, limit: number): Promise<FetchedPage<Partner>> {
    return fetchPartners(this.clubId, cursor, limit);
  }
}

export async function fetchPartners(
  clubId: string,
  cursor: string,
  limit: number,
): Promise<FetchedPage<Partner>> {
  const request = { clubId, pagination: { cursor, limit } };
  const { items, nextCursor, total } = await brandClient().callListPartners(request);
  // Unlike the order messages, this list passes on the total besides the rows and the cursor.
  return { items, nextCursor, total };
}
