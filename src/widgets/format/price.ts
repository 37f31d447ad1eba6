import type { Decimal } from '#/proto/gen/types_pb';

/** The app counts money in whole fen; the backend writes it in yuan, as a decimal text. */
export function readFen(yuan: Decimal | undefined): number {
  return Math.round(Number(yuan?.value ?? 0) * 100);
}

/** 1250 fen are "12.50". */
export function formatYuan(fen: number): string {
  return (fen / 100).toFixed(2);
}
