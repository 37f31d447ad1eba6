/*
 * Carries out what the buttons of the post page start: sharing to WeChat, a chat with the author,
 * the sheet for sharing or reporting, and the organiser's menu. Cancelling takes the longest path:
 * a confirmation, the request to close, a toast, a change event for other listeners and at last
 * the caller's callback. If the request fails, the campaign's status is read to find out whether
 * it was closed after all.
 */
import { openChatWithConversationId, toC2cConversationId } from '#/chat/routes';
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { buildMiniProgramPath } from '#/navigation/miniProgramPath';
import { showShareReportSheet } from '#/profile/shared/report/reportSheets';
import { CampaignStatus, type Post } from '#/proto/gen/peltra/campaign_pb';
import { tellChange } from '#/services/changes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { offerActions } from '#/widgets/sheet/actionSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { sendWeChatRequest } from '#/widgets/wechat/weChat';
import { openCreatePost } from '../routes';
import type { CampaignItem } from '../shared/campaignItem';
import { getCampaign } from '../shared/campaignQueries';

/** Sends a card that opens the campaign in WeChat. */
export function shareCampaignToWeChat({ post, campaign }: CampaignItem): Promise<boolean> {
  return sendWeChatRequest({
    type: 'shareMiniProgram',
    path: buildMiniProgramPath('packages/details/pages/index/index', { campaignId: campaign.id }),
    title: campaign.title,
    thumbnail: findShareThumbnail(post),
  });
}

/** Undefined for a post without pictures. */
function findShareThumbnail({ images: [cover] }: Post): string | undefined {
  // The first medium serves as cover. A video's url leads to the clip itself, so its thumbnail is
  // taken instead.
  return cover?.choice.case === 'videoInfo' ? cover.choice.value.thumbnail : cover?.url;
}

export function contactOrganiser({ author }: Post): Promise<unknown> {
  const { imId = '', nickname = '' } = author ?? {};
  return openChatWithConversationId(toC2cConversationId(imId), nickname);
}

export function shareOrReport(shared: CampaignItem): Promise<unknown> {
  const { id, author } = shared.post;
  const subject = { case: 'postId' as const, value: id };
  // Sharing is handed over as a callback, so nothing goes to WeChat until the sheet runs it.
  return showShareReportSheet({ userId: author?.id ?? '', subject }, () =>
    shareCampaignToWeChat(shared),
  );
}

/** Offers the organiser's actions. `onTried` runs after each attempt to cancel the campaign, also a failed one. */
export async function manageCampaign(
  { post, campaign }: CampaignItem,
  onTried: () => unknown,
): Promise<void> {
  const postId = post.id;
  const actions = [
    { label: '编辑活动', run: () => openCreatePost({ postId, action: 'edit' }) },
    { label: '取消活动', run: () => cancelCampaign({ post, campaign }, onTried) },
    { label: '重新发布', run: () => openCreatePost({ postId, action: 'create' }) },
  ];
  // A finished campaign can only be published again: `slice(2)` drops editing and cancelling, so
  // these two must stay first in the list.
  await offerActions(campaign.finish ? actions.slice(2) : actions);
}

async function cancelCampaign(cancelled: CampaignItem, onTried: () => unknown): Promise<void> {
  const answer = await showConfirmDialog('确定要取消活动吗?', {
    message: '取消活动后会给已上车的用户退款哦～',
    cancelText: '我再想想',
  });
  // Any other answer ends here, before anything is sent or announced.
  if (answer !== 'right') return;
  // Wrapping turns an error into a failed state, so the lines below also run after a failed
  // attempt.
  const closing = showLoadingWhile('取消中...', wrapAsViewState(closeCampaign(cancelled)));
  await awaitViewStateWithToast(closing, () => showTextToast('活动已取消'));
  // Named by the post's id, because the post page compares the id of a campaign's change with that
  // of its post.
  tellChange('campaign', cancelled.post.id);
  await onTried();
}

/** Throws only if the campaign is still on. After a lost response, it asks the backend. */
async function closeCampaign({ post, campaign: { id: campaignId } }: CampaignItem): Promise<void> {
  try {
    const options = { clubId: post.clubId, timeoutMs: onceOnlyTimeoutMs };
    await peltraClient().callCloseCampaign({ campaignId }, options);
  } catch (error) {
    // The request may have reached the backend although its answer was lost. If this lookup fails
    // as well, its own error is the one thrown.
    const { campaign } = await getCampaign({ postId: post.id });
    // After a timeout with the campaign already ended, the function returns as if the request had
    // succeeded. With another status, or no campaign in the answer, the first error goes on to the
    // caller.
    if (campaign?.status !== CampaignStatus.ENDED) throw error;
  }
}
