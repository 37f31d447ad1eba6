import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { type UserBaseProfile, UserType } from '#/proto/gen/peltra/person_pb';

/** A short text about the campaigns and visitors of a club. */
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

/** The id of another person's club, or empty. Without `clubId`, the account of a club counts as the club itself. */
export const findClubId = ({
  clubId,
  id,
  userType,
}: Pick<UserBaseProfile, 'clubId' | 'id' | 'userType'>): string =>
  clubId || (userType === UserType.CLUB ? id : '');
