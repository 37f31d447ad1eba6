import { peltraClient } from '#/data/clients';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { buildMiniProgramPath } from '#/navigation/miniProgramPath';
import type { WeChatRequest } from '#/platform/wechat/weChatRequest';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextToast } from '#/widgets/toast/toasts';
import { askWeChat, ensureWeChatRegistered } from '#/widgets/wechat/weChat';
import type { TicketCardState } from '../wallet/ticketCardState';
import { sendForTicket, tellTicketChange } from './sendForTicket';

/** True if the code was sent to a friend. A ticket keeps its code until somebody takes it. */
const sentKey = (code: string) => `sent_ticket ${code}`;

/** The policy insures a person, so it doesn't go to the friend with the ticket. */
const insuranceNotes = {
  claimable: '请提醒朋友领取保障。',
  insured: '已领取的保障不会转给朋友，请提醒朋友重新领取。',
  uninsured: '',
};

/**
 * Sends a friend a code to take the ticket. Until they do, the ticket stays in the wallet, and a retry sends the same
 * code.
 */
export async function passTicketOn(
  feed: TicketFeed,
  insurance: TicketCardState['insurance'] = 'uninsured',
): Promise<void> {
  const cache = userKeyValueCache.box;
  const answer = await showConfirmDialog('要把这张票转送给朋友吗?', {
    message: `朋友领取后，这张票会从你的票夹中移除。${insuranceNotes[insurance]}`,
  });
  if (answer !== 'right' || !(await ensureWeChatRegistered())) return;
  const { data } = await sendForTicket(prepareShare(feed));
  if (!data) return;
  const { code, share } = data;
  const isSentAgain = await cache.readKeyValueBool(sentKey(code));
  if (isSentAgain && !(await confirmSecondFriend())) return;
  // Stored before WeChat opens, since the phone may close the app meanwhile.
  await cache.putKeyValue(sentKey(code), true);
  const isSent = (await askWeChat(share))?.errorCode === 0;
  if (!isSent && !isSentAgain) await cache.removeKeyValue(sentKey(code));
  tellTicketChange(feed);
  showTextToast(isSent ? '转赠成功，朋友领取后会从这里移走' : '还没有发给朋友，可以再次转赠');
}

const confirmSecondFriend = async (): Promise<boolean> =>
  (await showConfirmDialog('这张票已经发给过朋友', {
    message: '只有先领取的朋友能用。要送两位朋友，请选另一张票。',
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
  const share: WeChatRequest = {
    type: 'shareMiniProgram',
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
  return { code, share };
}
