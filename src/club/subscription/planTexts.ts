import type { Plan } from '#/proto/gen/subscription_pb';
import { isValidDate } from '#/widgets/format/dateTime';
import { noValue } from '#/widgets/format/numbers';

/** The price per day, such as "1.00"; undefined without a price or a duration. */
export function describeDailyPrice({ price, durationDays }: Plan): string | undefined {
  const daily = Number(price?.value || Number.NaN) / durationDays;
  return Number.isFinite(daily) ? daily.toFixed(2) : undefined;
}

/** Uses UTC, so that every phone shows the same day. */
export function describeExpiry(endsAt: number): string {
  const end = new Date(endsAt);
  const day = isValidDate(end) ? end.toISOString().slice(0, 10).replaceAll('-', '.') : noValue;
  return `有效期至${day}`;
}
