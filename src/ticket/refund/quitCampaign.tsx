import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { maxOnceOnlyMs } from '#/data/postRpc';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { changeTicket, sendForTicket } from '../actions/sendForTicket';
import { agreeOnQuote } from './agreeOnQuote';
import { showQuitCampaignSheet } from './QuitCampaignSheet';
import { RefundEstimate } from './RefundEstimate';
import { listRefundOptions } from './refundOptions';

/** Leaves the campaign, or its waiting list; the terms are those of the group that was bought. */
export async function quitCampaign(feed: TicketFeed, campaign: Campaign): Promise<void> {
  const isWaiting = feed.bundle?.bundle?.isOverbook ?? false;
  const option = isWaiting
    ? listRefundOptions(campaign, true, new Date())[0]
    : await showQuitCampaignSheet(campaign);
  if (option?.road === 'quote') await refundByPolicy(feed, campaign.startTime);
  else if (option) await requestRefund(feed, option.road === 'reason');
}

async function refundByPolicy(feed: TicketFeed, startTime: Timestamp | undefined): Promise<void> {
  const ticketId = feed.ticket?.id ?? '';
  const isAgreed = await agreeOnQuote(
    async () => {
      const quote = peltraClient().callPartialRefundTicket({ ticketId, apply: false });
      return (await sendForTicket(quote)).data;
    },
    async (quote) => {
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
    { timeoutMs: maxOnceOnlyMs },
  );
  await changeTicket(feed, refund, { success: '退款成功' });
}

/** Before the last moment to leave at will the money comes at once; later the organiser decides. */
async function requestRefund(feed: TicketFeed, asksReason: boolean): Promise<void> {
  const reason = asksReason
    ? await showTextInputSheet('申请退票', {
        hint: '请填写申请理由，退票需要等待主理人同意~',
        saveText: '确定',
      })
    : await confirmWithoutReason();
  if (reason === undefined) return;
  const request = {
    bundleId: feed.bundle?.bundle?.id ?? '',
    tickets: [feed.ticket?.id ?? ''],
    reason,
  };
  const refund = peltraClient().callRefundTickets(request, { timeoutMs: maxOnceOnlyMs });
  await changeTicket(feed, refund, { success: '操作成功' });
}

async function confirmWithoutReason(): Promise<string | undefined> {
  const answer = await showConfirmDialog('是否确认退票？', {
    message: '小伙伴们都在等着你一起玩儿，忍心嘛~',
  });
  return answer === 'right' ? '' : undefined;
}
