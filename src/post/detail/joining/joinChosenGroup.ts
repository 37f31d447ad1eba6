import { peltraClient } from '#/data/clients';
import { ApiCallError } from '#/data/errors';
import { wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { buildRouteLocation } from '#/navigation/routeDef';
import { placeOrderRoute } from '#/payment/routes';
import type { CouldJoinCampaignsResponse } from '#/proto/gen/peltra/order_pb';
import { showTextToast } from '#/widgets/toast/toasts';
import type { CampaignGroup } from '../../shared/campaignQueries';
import { confirmWaiting } from '../../shared/confirmWaiting';
import type { PostDetailData } from '../postDetailData';
import { findRefusal } from './groupRules';

/** Opens the order page, or shows why the person can't join. */
export async function joinChosenGroup(
  { campaign, post }: PostDetailData,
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
  const args = { postId: post.id, campaignId: group.campaignInfo.id };
  const location = buildRouteLocation(placeOrderRoute, args);
  // Not awaited, since it resolves only when the order page closes. This action must end here: for a while after the end,
  // a hasty second tap is ignored, which would order at once.
  navigation.replaceLocation(location, { campaign, post, group }).catch((error) => {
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
