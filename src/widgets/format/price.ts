import type { Decimal } from '#/proto/gen/types_pb';
import { noValue } from './numbers';

/** Converts a price of the backend (yuan as decimal text) into whole fen. `NaN` for an invalid text. */
export function readFen(yuan: Decimal | undefined): number {
  const fen = Math.round(Number(yuan?.value ?? 0) * 100);
  return Number.isSafeInteger(fen) ? fen : Number.NaN;
}

/** 1250 fen are "12.50". */
export function formatYuan(fen: number): string {
  return Number.isFinite(fen) ? (fen / 100).toFixed(2) : noValue;
}

/** Formats a price of the backend with two decimals. "0.00" if it is unset. */
export const formatPrice = (yuan: Decimal | undefined): string => formatYuan(readFen(yuan));

/** False for `NaN`: a payment button must show an amount. */
export const isPayable = (fen: number): boolean => fen >= 0;
