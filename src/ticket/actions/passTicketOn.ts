import { peltraClient } from '#/data/clients';
import { buildMiniProgramPath } from '#/navigation/miniProgramPath';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextToast } from '#/widgets/toast/toasts';
import { askWeChat, ensureWeChatRegistered } from '#/widgets/wechat/weChat';
import { sendForTicket, tellTicketChange } from './sendForTicket';

/** The cards that friends have got. A card stays the same until somebody takes its ticket. */
const sentPaths = new Set<string>();

/**
 * Sends a friend a code to take the ticket. Until they do, the ticket stays in the wallet, and a retry sends the same
 * code.
 */
export async function passTicketOn(feed: TicketFeed): Promise<void> {
  const answer = await showConfirmDialog('要把这张票转送给朋友吗?', {
    message: '朋友领取你的转赠票后将会从你的票夹中移除。',
  });
  if (answer !== 'right' || !(await ensureWeChatRegistered())) return;
  const { data: share } = await sendForTicket(prepareShare(feed));
  if (!share || (sentPaths.has(share.path) && !(await confirmSecondFriend()))) return;
  const isSent = (await askWeChat(share))?.errorCode === 0;
  if (isSent) sentPaths.add(share.path);
  tellTicketChange(feed);
  showTextToast(isSent ? '转赠成功，朋友领取后会从这里移走' : '还没有发给朋友，可以再次转赠');
}

const confirmSecondFriend = async (): Promise<boolean> =>
  (await showConfirmDialog('这张票已经发给过朋友', {
    message: '谁先领取归谁。要送另一位朋友，请选另一张票。',
    confirmText: '仍然发送',
  })) === 'right';

async function prepareShare({ ticket }: TicketFeed) {
  const profile = getService(UserProfileStore).getCurrentUserProfile();
  const { nickname = '', avatarUrl = '', id = '' } = profile ?? {};
  // Request the picture first: if it failed after the transfer, the code would exist but reach nobody.
  const { pic } = await peltraClient().callGetScreenShot({
    type: ScreenshotType.SHARE_TICKET,
    data: { nickname, avatar: avatarUrl },
  });
  const { ticket: offered, code } = await peltraClient().callTransferOutTicket({
    ticketId: ticket?.id ?? '',
  });
  const { campaignId = '', title = '' } = offered?.campaign ?? {};
  return {
    type: 'shareMiniProgram' as const,
    title,
    path: buildMiniProgramPath('packages/details/pages/index/index', {
      campaignId,
      exchangeCode: code,
      shareUser: nickname,
      avatar: avatarUrl,
      shareUserId: id,
    }),
    thumbnail: new Blob([pic as Uint8Array<ArrayBuffer>], { type: 'image/jpeg' }),
  };
}
