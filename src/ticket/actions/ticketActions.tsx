/*
 * Carries out the actions that a ticket offers. Those that change the ticket first ask for
 * confirmation, then start the request and hand its promise to changeTicket, which shows the
 * outcome and tells the other pages. The others only read ids from the feed and open a route, a
 * sheet or a file. Nested parts of the feed may be unset, so ids mostly fall back to an empty
 * string instead of throwing.
 */
import { showClubContactSheet } from '#/club/shared/clubContactSheet';
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { navigation } from '#/navigation/navigator';
import { rememberPlace } from '#/navigation/place';
import { openFilePreview, openInsurance, openPlaceOrder } from '#/payment/routes';
import { type TicketFeed, type TicketInfo, TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { openQuestionnaire } from '#/questionnaire/routes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextToast } from '#/widgets/toast/toasts';
import { describeCheckIn } from './describeCheckIn';
import { changeTicket, sendForTicket } from './sendForTicket';
import { TicketUsedDialog } from './TicketUsedDialog';

/* The actions of a ticket. Each resolves when it has ended, also after a failure. */

interface CheckInOptions {
  groupName: string;
  isInsuranceClaimable: boolean;
}

export async function checkIn(
  feed: TicketFeed,
  { groupName, isInsuranceClaimable }: CheckInOptions,
): Promise<void> {
  const { startTime } = feed.ticket?.campaign ?? {};
  // The message depends on the current time and on the insurance, so it is built at the moment of
  // asking.
  const answer = await showConfirmDialog('请确认已经使用', {
    message: describeCheckIn({ startTime, isInsuranceClaimable }, new Date()),
  });
  // Any answer but 'right' ends the action before a request exists. The request must be created
  // below this line, since changeTicket takes a promise that is already under way.
  if (answer !== 'right') return;
  const request = { participantId: feed.ticket?.participant?.participantId ?? '' };
  const call = peltraClient().callConsumeOrderByParticipatedRecord(request, {
    timeoutMs: onceOnlyTimeoutMs,
  });
  // Stricter than the default check of changeTicket, which accepts any other state and even a
  // missing ticket. After a lost answer, only a ticket found as USED may lead to the dialog below.
  const hasHappened = (ticket?: TicketInfo) => ticket?.state === TicketInfo_State.USED;
  // No success text is passed, because the dialog takes the place of the toast. After a failure
  // changeTicket resolves with false, and the dialog stays away.
  if (!(await changeTicket(feed, call, { hasHappened }))) return;
  // Not awaited: the ticket beneath shows its new stamp meanwhile.
  navigation.pushOverlay(
    <TicketUsedDialog campaign={feed.ticket?.campaign} groupName={groupName} />,
    { barrier: 'var(--color-barrier)' },
  );
}

export function openUnpaidOrder({ bundle }: TicketFeed): Promise<unknown> {
  // Unlike the two ids below, orderId has no fallback and may reach the route as undefined.
  const { orderId, campaign } = bundle?.bundle ?? {};
  const { postId = '', campaignId = '' } = campaign?.base ?? {};
  return openPlaceOrder({ postId, campaignId, orderId });
}

export async function cancelOrder(feed: TicketFeed): Promise<void> {
  const answer = await showConfirmDialog('是否确认下车？', {
    message: '小伙伴们都在等着你一起玩儿，忍心嘛~',
  });
  if (answer !== 'right') return;
  // The order is cancelled by the id of its bundle, not by the id of a single ticket as in
  // giveBack.
  const bundleId = feed.bundle?.bundle?.id ?? '';
  const call = peltraClient().callCancelBundleOrder({ bundleId }, { timeoutMs: onceOnlyTimeoutMs });
  await changeTicket(feed, call, { success: '操作成功' });
}

export async function giveBack(feed: TicketFeed): Promise<void> {
  const answer = await showConfirmDialog('是否确认退回？', { message: '退回后无法继续参加活动' });
  if (answer !== 'right') return;
  const ticketId = feed.ticket?.id ?? '';
  const call = peltraClient().callGivebackTicket({ ticketId }, { timeoutMs: onceOnlyTimeoutMs });
  await changeTicket(feed, call, { success: '操作成功' });
}

export function contactOrganiser({ ticket }: TicketFeed): Promise<void> {
  const { clubId = '', imId = '', nickname = '' } = ticket?.campaign?.club ?? {};
  return showClubContactSheet({ clubId, imId, name: nickname });
}

export function openTicketInsurance({ ticket, bundle }: TicketFeed): Promise<unknown> {
  return openInsurance({
    campaignID: bundle?.bundle?.campaign?.base?.campaignId ?? '',
    participateID: ticket?.participant?.participantId ?? '',
    edit: false,
  });
}

/** The insurer writes the file some time after the policy. If the ticket doesn't know it yet, asks again. */
export async function openPolicyFile(policyNo: string, knownPath = ''): Promise<void> {
  let filePath = knownPath;
  if (!filePath) {
    // Taken before the request, so that a slow answer doesn't open a preview over a page the user
    // has gone to meanwhile.
    const isHere = rememberPlace();
    const { data } = await sendForTicket(peltraClient().callQueryInsuranceInfo({ policyNo }));
    // Without data the request has failed and sendForTicket has already shown a toast, so a second
    // one would be wrong here.
    if (!data || !isHere()) return;
    filePath = data.insuranceInfo?.epolicyAddress ?? '';
  }
  // The path is still empty here if the query succeeded but named no file yet, which leads to the
  // toast instead of the preview.
  if (filePath) await openFilePreview({ filePath });
  else showTextToast('保单还在生成，请稍后再看');
}

export function fillQuestionnaire({ ticket }: TicketFeed): Promise<unknown> {
  return openQuestionnaire({
    questionnaireId: ticket?.campaign?.questionnaireId ?? '',
    participantId: ticket?.participant?.participantId ?? '',
  });
}
