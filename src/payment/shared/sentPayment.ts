import { maxOnceOnlyMs } from '#/data/postRpc';

/** Money or coins that somebody has sent off and that have no answer yet. Amounts are in hundredths. */
export interface SentPayment {
  amount: number;
  balanceBefore: number;
  /** In milliseconds. */
  sentAt: number;
}

/** As long as the other side may still be at work on it, an unchanged balance says nothing. */
export const mayStillHappen = ({ sentAt }: SentPayment, now: number): boolean =>
  Math.abs(now - sentAt) < maxOnceOnlyMs;

/** What has become of it, as the balance shows afterwards. */
export function judgePayment(
  sent: SentPayment,
  balance: number,
  now: number,
): 'paid' | 'notPaid' | 'unknown' | 'unclear' {
  const { amount, balanceBefore } = sent;
  if (balance === balanceBefore) return mayStillHappen(sent, now) ? 'unknown' : 'notPaid';
  return balance === balanceBefore - amount ? 'paid' : 'unclear';
}
