import type { ListClubsOfMemberResponse_Item } from '#/proto/gen/peltra/club_member_pb';
import type { JoinedClubsViewModel } from './JoinedClubsViewModel';

export const clubIdOf = ({ clubId }: ListClubsOfMemberResponse_Item) => clubId;

/** Adds the number of clubs to the title, if the backend returns it. */
export function titleWithCount(title: string, { viewState }: JoinedClubsViewModel): string {
  const total = viewState.data?.total;
  return total ? `${title}·${total}` : title;
}
