import type { Plan } from '#/proto/gen/subscription_pb';

/** "1.00"; nothing for a plan without a price or without an end. */
export function describeDailyPrice({ price, durationDays }: Plan): string | undefined {
  const daily = Number(price?.value || Number.NaN) / durationDays;
  return Number.isFinite(daily) ? daily.toFixed(2) : undefined;
}

/** The day is that of UTC, on every phone. */
export const describeExpiry = (endsAt: number) =>
  `有限期至${new Date(endsAt).toISOString().slice(0, 10).replaceAll('-', '.')}`;
