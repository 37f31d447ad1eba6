/*
 * Fetches a member's clubs or applications page by page through one backend call. `wanted` decides
 * which of the two and goes into every request, next to the cursor and limit that the base class
 * passes in.
 */
import { peltraClient } from '#/data/clients';
import type { ListClubsOfMemberResponse_Item } from '#/proto/gen/peltra/club_member_pb';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';

/** The clubs that a user belongs to, or the applications of the signed-in user. */
export class JoinedClubsViewModel extends CursorPagedViewModel<ListClubsOfMemberResponse_Item> {
  constructor(private readonly wanted: { userId: string; applicationRecord?: true }) {
    super();
  }

  protected async fetchPage(
    cursor: string,
    limit: number,
  ): Promise<FetchedPage<ListClubsOfMemberResponse_Item>> {
    const request = { ...this.wanted, pagination: { cursor, limit } };
    const { items, nextCursor, totalCount } = await peltraClient().callListClubsOfMember(request);
    // Sorts within the fetched page only. Applications keep the order of the backend.
    return {
      items: this.wanted.applicationRecord ? items : items.toSorted(compareByCampaign),
      nextCursor,
      total: totalCount,
    };
  }
}

/**
 * With `one` false and `other` true the comparison below gives 1 - 0 = 1, which moves `other`
 * ahead. Equal flags give 0 and keep their order.
 */
type Club = Pick<ListClubsOfMemberResponse_Item, 'hasOngoingCampaign'>;

/** Clubs with a current campaign come first. */
const compareByCampaign = (one: Club, other: Club) =>
  Number(other.hasOngoingCampaign) - Number(one.hasOngoingCampaign);
