import type { Plan } from '#/proto/gen/subscription_pb';
import { isValidDate } from '#/widgets/format/dateTime';
import { noValue } from '#/widgets/format/numbers';

/** "1.00"; nothing for a plan without a price or without an end. */
export function describeDailyPrice({ price, durationDays }: Plan): string | undefined {
  const daily = Number(price?.value || Number.NaN) / durationDays;
  return Number.isFinite(daily) ? daily.toFixed(2) : undefined;
}

/** The day is that of UTC, on every phone. */
export function describeExpiry(endsAt: number): string {
  const end = new Date(endsAt);
  const day = isValidDate(end) ? end.toISOString().slice(0, 10).replaceAll('-', '.') : noValue;
  return `有效期至${day}`;
}
