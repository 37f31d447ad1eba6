import { CampaignJoinLimit } from '#/proto/gen/peltra/campaign_pb';
import type { CouldJoinCampaignsResponse } from '#/proto/gen/peltra/order_pb';
import { readTime } from '#/widgets/format/dateTime';
import { formatDeadline } from '../../shared/campaignTimes';
import type { CampaignGroup } from '../postDetailData';

/** Also a group without free places can be chosen, when it has a waiting list. */
export function canChooseGroup({ remainCount, campaignInfo }: CampaignGroup): boolean {
  return remainCount > 0 || campaignInfo.allowOverbook;
}

export function describePlaces({ remainCount, campaignInfo }: CampaignGroup): string {
  if (remainCount > 0) return `剩余${remainCount}张`;
  return campaignInfo.allowOverbook ? '已满座，可候补' : '已售罄，不可候补';
}

export function describeJoinLimit({ campaignInfo: { joinLimit } }: CampaignGroup): string {
  if (joinLimit === CampaignJoinLimit.CLUB_MEMBER) return '（限俱乐部成员）';
  return joinLimit === CampaignJoinLimit.CLUB_MEMBER_GROUPS ? '（限部分俱乐部成员）' : '';
}

export function describeDeadline({ campaignInfo: { joinDeadline } }: CampaignGroup): string {
  const deadline = readTime(joinDeadline);
  return deadline ? `报名截止时间: ${formatDeadline(deadline)}` : '';
}

/** Who may join a restricted group the backend knows; when it says nothing, the order will tell. */
export function findRefusal(
  { campaignInfo: { id, joinLimit } }: CampaignGroup,
  { items }: CouldJoinCampaignsResponse,
): string | undefined {
  const mayJoin = items.find(({ campaignId }) => campaignId === id)?.couldJoin ?? true;
  if (mayJoin) return undefined;
  if (joinLimit === CampaignJoinLimit.CLUB_MEMBER) return '仅限俱乐部成员报名，请先加入俱乐部';
  return joinLimit === CampaignJoinLimit.CLUB_MEMBER_GROUPS ? '仅限部分俱乐部成员报名' : undefined;
}

/** The first that the person may join. Where they may join none, the first one tells them why. */
export function chooseFirstGroup(
  groups: readonly CampaignGroup[],
  couldJoin: CouldJoinCampaignsResponse,
): CampaignGroup | undefined {
  const open = groups.filter(canChooseGroup);
  return open.find((group) => !findRefusal(group, couldJoin)) ?? open[0];
}
