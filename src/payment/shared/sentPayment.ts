import { onceOnlyTimeoutMs } from '#/data/postRpc';

/** A payment without an answer. Amounts are in hundredths. */
export interface SentPayment {
  amount: number;
  balanceBefore: number;
  /** In milliseconds. */
  sentAt: number;
}

/** Returns true while the payment may still succeed. An unchanged balance means nothing until then. */
export const mayStillHappen = ({ sentAt }: SentPayment, now: number): boolean =>
  Math.abs(now - sentAt) < onceOnlyTimeoutMs;

/** Decides from the balance whether the payment has succeeded. */
export function judgePayment(
  sent: SentPayment,
  balance: number,
  now: number,
): 'paid' | 'notPaid' | 'unknown' | 'unclear' {
  const { amount, balanceBefore } = sent;
  if (balance === balanceBefore) return mayStillHappen(sent, now) ? 'unknown' : 'notPaid';
  return balance === balanceBefore - amount ? 'paid' : 'unclear';
}
