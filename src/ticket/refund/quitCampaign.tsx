import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { rememberPlace } from '#/navigation/place';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { changeTicket, sendForTicket } from '../actions/sendForTicket';
import { findTicket } from '../shared/findTicket';
import { agreeOnQuote } from './agreeOnQuote';
import { showQuitCampaignSheet } from './QuitCampaignSheet';
import { RefundEstimate } from './RefundEstimate';
import { isRefundedAtOnce, listRefundOptions } from './refundOptions';

/** Returns a ticket, or leaves the waiting list. `campaign` must have the terms of the group that was bought. */
export async function quitCampaign(
  feed: TicketFeed,
  campaign: Campaign,
  isWaiting = feed.bundle?.bundle?.isOverbook ?? false,
): Promise<void> {
  const option = isWaiting
    ? listRefundOptions(campaign, true, new Date())[0]
    : await showQuitCampaignSheet(campaign, feed.bundle?.bundle?.orderId ?? '');
  if (option?.road === 'quote') await refundByPolicy(feed, campaign.startTime);
  if (option?.road === 'reason') await askOrganiser(feed);
  if (option?.road === 'confirm') await refundAtOnce(feed, campaign, isWaiting);
}

async function refundByPolicy(feed: TicketFeed, startTime: Timestamp | undefined): Promise<void> {
  const ticketId = feed.ticket?.id ?? '';
  const isHere = rememberPlace();
  const isAgreed = await agreeOnQuote(
    async () => {
      const quote = peltraClient().callPartialRefundTicket({ ticketId, apply: false });
      return (await sendForTicket(quote)).data;
    },
    async (quote) => {
      if (!isHere()) return false;
      const answer = await showConfirmDialog('确定要申请退票·1张?', {
        content: <RefundEstimate quote={quote} startTime={startTime} />,
        cancelText: '我再想想',
        confirmText: '确定申请',
      });
      return answer === 'right';
    },
  );
  if (!isAgreed) return;
  const refund = peltraClient().callPartialRefundTicket(
    { ticketId, apply: true },
    { timeoutMs: onceOnlyTimeoutMs },
  );
  await changeTicket(feed, refund, { success: '退款成功' });
}

/** Waits for the answer, also if the user has left the sheet before: only then does the wallet show the new state. */
async function askOrganiser(feed: TicketFeed): Promise<void> {
  let request: Promise<boolean> | undefined;
  await showTextInputSheet('申请退票', {
    hint: '请填写申请理由，退票需要等待主理人同意~',
    saveText: '确定',
    save: (reason) => {
      request = requestRefund(feed, reason);
      return request;
    },
  });
  await request;
}

/**
 * Checks the terms again after the question: the deadline may have passed, or the user may have moved up from the
 * waiting list.
 */
async function refundAtOnce(
  feed: TicketFeed,
  campaign: Campaign,
  wasWaiting: boolean,
): Promise<void> {
  const answer = await showConfirmDialog('是否确认退票？', {
    message: '小伙伴们都在等着你一起玩儿，忍心嘛~',
  });
  if (answer !== 'right') return;
  const isWaiting = wasWaiting && (await isStillWaiting(feed));
  if (isRefundedAtOnce(campaign, isWaiting, new Date())) {
    await requestRefund(feed, '');
    return;
  }
  showTextToast(wasWaiting ? '你已候补上车，请重新选择退票方式' : '随时可退的时间已过，请重新选择');
  await quitCampaign(feed, campaign, isWaiting);
}

/** If the request fails, assumes that nothing has changed. */
async function isStillWaiting({ id }: TicketFeed): Promise<boolean> {
  const { data: ticket } = await showLoadingWhile('处理中...', wrapAsViewState(findTicket(id)));
  return ticket?.isOverbook ?? true;
}

/** Before the deadline for free cancellation, the refund is immediate. Later, the organiser decides. */
async function requestRefund(feed: TicketFeed, reason: string): Promise<boolean> {
  const request = {
    bundleId: feed.bundle?.bundle?.id ?? '',
    tickets: [feed.ticket?.id ?? ''],
    reason,
  };
  const refund = peltraClient().callRefundTickets(request, { timeoutMs: onceOnlyTimeoutMs });
  return changeTicket(feed, refund, { success: '操作成功' });
}
