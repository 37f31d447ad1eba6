import type { PartialRefundTicketResponse } from '#/proto/gen/peltra/ticket_pb';
import { readFen } from '#/widgets/format/price';
import { showTextToast } from '#/widgets/toast/toasts';

type Quote = Pick<PartialRefundTicketResponse, 'refundAmount'>;

/**
 * Returns true once the person has agreed to the current amount. A deadline may pass while the question is open: if the
 * amount has changed, it asks again.
 */
export async function agreeOnQuote<Offer extends Quote>(
  askQuote: () => Promise<Offer | undefined>,
  isSure: (quote: Offer) => Promise<boolean>,
): Promise<boolean> {
  let quote = await askQuote();
  while (quote && (await isSure(quote))) {
    const current = await askQuote();
    if (current && readFen(current.refundAmount) === readFen(quote.refundAmount)) return true;
    if (current) showTextToast('可退金额已变化，请重新确认');
    quote = current;
  }
  return false;
}
