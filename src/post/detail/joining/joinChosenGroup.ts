import { ApiCallError } from '#/data/errors';
import { navigation } from '#/navigation/navigator';
import { buildRouteLocation } from '#/navigation/routeDef';
import { placeOrderRoute } from '#/payment/routes';
import { CampaignJoinLimit } from '#/proto/gen/peltra/campaign_pb';
import type { CouldJoinCampaignsResponse } from '#/proto/gen/peltra/order_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextToast } from '#/widgets/toast/toasts';
import type { CampaignGroup } from '../postDetailData';

/** Leads from the sheet to the order, or says what stands in the way. */
export async function joinChosenGroup(
  postId: string,
  group: CampaignGroup | undefined,
  couldJoin: CouldJoinCampaignsResponse,
): Promise<void> {
  if (!group) return showTextToast('请选择一个分组');
  if (group.remainCount <= 0 && group.campaignInfo.allowOverbook && !(await confirmWaiting())) {
    return;
  }
  const refusal = findRefusal(group, couldJoin);
  if (refusal) return showTextToast(refusal);

  try {
    // The order takes the sheet's place, so that back leads to the campaign.
    const { id: campaignId } = group.campaignInfo;
    const location = buildRouteLocation(placeOrderRoute, { postId, campaignId });
    await navigation.replaceLocation(location);
  } catch (error) {
    showTextToast(error instanceof ApiCallError ? error.message : 'Unknown error');
  }
}

async function confirmWaiting(): Promise<boolean> {
  const answer = await showConfirmDialog('确定候补上车吗?', {
    message: '候补上车不是上车成功，需要等车上有人下车后会按照候补顺序上车',
  });
  return answer === 'right';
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
