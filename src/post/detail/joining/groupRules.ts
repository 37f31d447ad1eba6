import { timestampDate } from '@bufbuild/protobuf/wkt';
import { CampaignJoinLimit } from '#/proto/gen/peltra/campaign_pb';
import type { CouldJoinCampaignsResponse } from '#/proto/gen/peltra/order_pb';
import { readTime } from '#/widgets/format/dateTime';
import type { CampaignGroup } from '../../shared/campaignQueries';
import { formatDeadline } from '../../shared/campaignTimes';
import { hasWaitingEnded } from '../../shared/waitingList';

export type SignUpStage = 'toCome' | 'open' | 'over';

/** Each group has its own times. Without a start time, it is open from the beginning. */
export function signUpStageAt({ campaignInfo }: CampaignGroup, now: Date): SignUpStage {
  const { startJoinTime, joinDeadline } = campaignInfo;
  if (startJoinTime && timestampDate(startJoinTime) > now) return 'toCome';
  return joinDeadline && timestampDate(joinDeadline) >= now ? 'open' : 'over';
}

/** Whether a full group accepts people on its waiting list. */
export const takesWaiting = (
  { campaignInfo, remainOverbookCount }: CampaignGroup,
  now: Date,
): boolean =>
  campaignInfo.allowOverbook &&
  remainOverbookCount > 0 &&
  !hasWaitingEnded(campaignInfo.startTime, now);

/** A full group can be chosen if it has a waiting list. */
export function canChooseGroup(group: CampaignGroup, now: Date): boolean {
  return (
    signUpStageAt(group, now) === 'open' && (group.remainCount > 0 || takesWaiting(group, now))
  );
}

/** The groups whose prices are shown: those with free places, or else with a waiting list, or else all. */
export function listGroupsOnSale(groups: readonly CampaignGroup[], now: Date) {
  const open = groups.filter((group) => canChooseGroup(group, now));
  const free = open.filter(({ remainCount }) => remainCount > 0);
  return [free, open].find(({ length }) => length > 0) ?? groups;
}

export function describePlaces(group: CampaignGroup, now: Date): string {
  const { remainCount } = group;
  const stage = signUpStageAt(group, now);
  if (stage !== 'open') return closedTexts[stage];
  if (remainCount > 0) return `剩余${remainCount}张`;
  return takesWaiting(group, now) ? '已满座，可候补' : '已售罄，不可候补';
}

const closedTexts = { toCome: '报名未开始', over: '报名已截止' };

export function describeJoinLimit({ campaignInfo: { joinLimit } }: CampaignGroup): string {
  if (joinLimit === CampaignJoinLimit.CLUB_MEMBER) return '（限俱乐部成员）';
  return joinLimit === CampaignJoinLimit.CLUB_MEMBER_GROUPS ? '（限部分俱乐部成员）' : '';
}

/** The sign-up deadline, or the opening time if sign-up hasn't started. */
export function describeSignUpTime(group: CampaignGroup, now: Date): string {
  const { startJoinTime, joinDeadline } = group.campaignInfo;
  const isToCome = signUpStageAt(group, now) === 'toCome';
  const time = readTime(isToCome ? startJoinTime : joinDeadline);
  return time ? `报名${isToCome ? '开始' : '截止'}时间: ${formatDeadline(time)}` : '';
}

/**
 * Why the person can't join. The group may have closed since it was chosen. Only the backend knows who may join a
 * restricted group; without its answer, the order request decides.
 */
export function findRefusal(
  group: CampaignGroup,
  { items }: CouldJoinCampaignsResponse,
  now: Date,
): string | undefined {
  const stage = signUpStageAt(group, now);
  if (stage !== 'open') return closedTexts[stage];
  const { id, joinLimit } = group.campaignInfo;
  const mayJoin = items.find(({ campaignId }) => campaignId === id)?.couldJoin ?? true;
  if (mayJoin) return undefined;
  if (joinLimit === CampaignJoinLimit.CLUB_MEMBER) return '仅限俱乐部成员报名，请先加入俱乐部';
  return joinLimit === CampaignJoinLimit.CLUB_MEMBER_GROUPS ? '仅限部分俱乐部成员报名' : undefined;
}

/** The first group that the person may join. If there is none: the first open one, which then says why. */
export function chooseFirstGroup(
  groups: readonly CampaignGroup[],
  couldJoin: CouldJoinCampaignsResponse,
  now: Date,
): CampaignGroup | undefined {
  const open = groups.filter((group) => canChooseGroup(group, now));
  return open.find((group) => !findRefusal(group, couldJoin, now)) ?? open[0];
}
