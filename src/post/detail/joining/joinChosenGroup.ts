import { peltraClient } from '#/data/clients';
import { ApiCallError } from '#/data/errors';
import { wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { buildRouteLocation } from '#/navigation/routeDef';
import { placeOrderRoute, type SeenTerms } from '#/payment/routes';
import type { Post } from '#/proto/gen/peltra/campaign_pb';
import type { CouldJoinCampaignsResponse } from '#/proto/gen/peltra/order_pb';
import { showTextToast } from '#/widgets/toast/toasts';
import { confirmWaiting } from '../../shared/confirmWaiting';
import type { CampaignGroup } from '../postDetailData';
import { findRefusal } from './groupRules';

/** Opens the order page, or shows why the person can't join. */
export async function joinChosenGroup(
  { id: postId, poi }: Post,
  group: CampaignGroup | undefined,
  couldJoin: CouldJoinCampaignsResponse,
): Promise<void> {
  if (!group) return showTextToast('请选择一个分组');
  if (group.remainCount <= 0 && group.campaignInfo.allowOverbook && !(await confirmWaiting())) {
    return;
  }
  // The club may have accepted the person since the page was loaded.
  const refusal =
    findRefusal(group, couldJoin, new Date()) &&
    findRefusal(group, await askWhetherCouldJoin(group, couldJoin), new Date());
  if (refusal) return showTextToast(refusal);

  // Replace the sheet, so that back leads to the campaign.
  const { id: campaignId, startTime, endTime, quitDeadline, refundPolicy } = group.campaignInfo;
  const location = buildRouteLocation(placeOrderRoute, { postId, campaignId });
  const refund = { quitDeadline, refundPolicy };
  const seenTerms: SeenTerms = { startTime, endTime, ...refund, placeName: poi?.name ?? '' };
  // Not awaited: the tap ends here, so that another one doesn't order at once.
  navigation.replaceLocation(location, seenTerms).catch((error) => {
    showTextToast(error instanceof ApiCallError ? error.message : '出错了，请稍后重试');
  });
}

/** Without an answer, the known one holds. */
async function askWhetherCouldJoin(
  { campaignInfo }: CampaignGroup,
  known: CouldJoinCampaignsResponse,
): Promise<CouldJoinCampaignsResponse> {
  const request = { campaignIds: [campaignInfo.id] };
  const { data } = await wrapAsViewState(peltraClient().callCouldJoinCampaigns(request));
  return data ?? known;
}
