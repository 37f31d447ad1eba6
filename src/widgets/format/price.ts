import type { Decimal } from '#/proto/gen/types_pb';
import { noValue } from './numbers';

/**
 * The app counts money in whole fen; the backend writes it in yuan, as a decimal text. `NaN` for a text
 * that tells no amount.
 */
export function readFen(yuan: Decimal | undefined): number {
  const fen = Math.round(Number(yuan?.value ?? 0) * 100);
  return Number.isSafeInteger(fen) ? fen : Number.NaN;
}

/** 1250 fen are "12.50". */
export function formatYuan(fen: number): string {
  return Number.isFinite(fen) ? (fen / 100).toFixed(2) : noValue;
}

/** A button that pays needs an amount to name. */
export const isPayable = (fen: number): boolean => fen >= 0;
