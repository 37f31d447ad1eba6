import { maxOnceOnlyMs } from '#/data/postRpc';

/** A withdrawal that has no answer yet. Amounts are in fen. */
export interface SentWithdrawal {
  amount: number;
  balanceBefore: number;
  /** In milliseconds. */
  sentAt: number;
}

/** As long as the bank may still be at work on it, an unchanged balance says nothing. */
export const mayStillHappen = ({ sentAt }: SentWithdrawal, now: number): boolean =>
  Math.abs(now - sentAt) < maxOnceOnlyMs;

/** What has become of it, as the balance shows afterwards. */
export function judgeWithdrawal(
  sent: SentWithdrawal,
  balance: number,
  now: number,
): 'paid' | 'notPaid' | 'unknown' | 'unclear' {
  const { amount, balanceBefore } = sent;
  if (balance === balanceBefore) return mayStillHappen(sent, now) ? 'unknown' : 'notPaid';
  return balance === balanceBefore - amount ? 'paid' : 'unclear';
}
