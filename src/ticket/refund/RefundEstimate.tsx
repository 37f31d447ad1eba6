/*
 * Renders the body of the dialog that asks the user to confirm a refund, using the amount and the
 * remaining time of the quote.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import type { PartialRefundTicketResponse } from '#/proto/gen/peltra/ticket_pb';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { formatPrice } from '#/widgets/format/price';
import { formatTimeLeft } from './formatTimeLeft';
import styles from './refund.module.css';

interface RefundEstimateProps {
  quote: Pick<PartialRefundTicketResponse, 'refundAmount' | 'remainderSeconds'>;
  startTime: Timestamp | undefined;
}

/** The refund if the user cancels now. */
export function RefundEstimate({ quote, startTime }: RefundEstimateProps) {
  // Undefined if the start is unset, which hides its line. The time left comes from the quote and
  // not from this value, so it is shown anyway and doesn't count down while the dialog is open.
  const start = readTime(startTime);
  return (
    <div className={styles.estimate}>
      <p>预计可退</p>
      <strong>￥{formatPrice(quote.refundAmount)}</strong>
      <div>
        {start && <p>活动开始时间：{formatDateWithPattern(start, DateDisplayFormat.medium2)}</p>}
        <p>距活动开始剩：{formatTimeLeft(quote.remainderSeconds)}</p>
      </div>
    </div>
  );
}
