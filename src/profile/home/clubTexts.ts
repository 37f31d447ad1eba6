import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { type UserBaseProfile, UserType } from '#/proto/gen/peltra/person_pb';

/** What goes on in a club, as its card on somebody's page tells it. */
export function describeClubActivity(
  {
    unfinishedCampaignCount,
    participantsCount,
  }: Pick<GetClubInfoResponse, 'unfinishedCampaignCount' | 'participantsCount'>,
  isOwn: boolean,
): string {
  const visitors = `${participantsCount}人来玩过`;
  if (unfinishedCampaignCount > 0) {
    const campaigns = `${unfinishedCampaignCount}场进行中的活动`;
    return participantsCount > 0 ? `${campaigns}丨${visitors}` : campaigns;
  }
  return isOwn ? '暂无进行中的活动，快去发布吧~' : visitors;
}

/** Somebody else's club; empty without one. A club's own account may be the club itself. */
export const findClubId = ({
  clubId,
  id,
  userType,
}: Pick<UserBaseProfile, 'clubId' | 'id' | 'userType'>): string =>
  clubId || (userType === UserType.CLUB ? id : '');
