/*
 * Turns dates and campaign statistics into the texts and rows that the income pages show. The
 * functions keep no state, and the current time is passed in where it matters.
 */
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import type { OperateStatsByCampaignResponse_Item } from '#/proto/gen/peltra/merchant_pb';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { padTwoDigits } from '#/widgets/format/numbers';
import { readFen } from '#/widgets/format/price';

/** "03月", or "2023-11" for a month of an earlier year. */
export function formatMonth(month: Date, now: Date): string {
  const number = padTwoDigits(month.getMonth() + 1);
  // Only an earlier year is written out. With a `now` in 2026, November 2025 becomes "2025-11" and
  // March 2026 becomes "03月".
  const isEarlierYear = month.getFullYear() < now.getFullYear();
  return isEarlierYear ? `${month.getFullYear()}-${number}` : `${number}月`;
}

/** "12.25 08:00-17:30", or "12.25 08:00-12.26 17:30" when it ends on another day. */
export function formatCampaignTime(campaign: Campaign | undefined): string {
  const start = readTime(campaign?.startTime);
  const end = readTime(campaign?.endTime);
  const { medium2, hourOnly } = DateDisplayFormat;
  const startText = start && formatDateWithPattern(start, medium2);
  // With only a start, the days differ, but there is no end to format and the filter drops it
  // along with the dash. With neither, the result is an empty text.
  const isOneDay = start?.toDateString() === end?.toDateString();
  const endText = end && formatDateWithPattern(end, isOneDay ? hourOnly : medium2);
  return [startText, endText].filter(Boolean).join('-');
}

/** "12.25 14:05:09" */
export const formatRecordTime = (time: Date): string =>
  `${formatDateWithPattern(time, DateDisplayFormat.medium2)}:${padTwoDigits(time.getSeconds())}`;

export type CampaignIncomeRow =
  /** `left` returned the ticket for a part of the price. */
  | { kind: 'present' | 'left' | 'absent'; item: OperateStatsByCampaignResponse_Item }
  /** The heading above the participants who didn't come. */
  | { kind: 'heading'; count: number };

/**
 * Puts those present first, then those who left, then a heading and the absent. One present and
 * two unfinished items with refunds of 0.00 and 30.00 give present, left, a heading with 1,
 * absent.
 */
export function listCampaignIncomeRows(
  present: readonly OperateStatsByCampaignResponse_Item[],
  unfinished: readonly OperateStatsByCampaignResponse_Item[],
): CampaignIncomeRow[] {
  // Compares a number, since the text "0.00" would count as true. Both filters use this test, so
  // each unfinished item lands in exactly one group.
  const hasLeft = ({ summary }: OperateStatsByCampaignResponse_Item) =>
    readFen(summary?.refund) > 0;
  const absent = unfinished.filter((item) => !hasLeft(item));
  const rows: CampaignIncomeRow[] = [
    ...present.map((item) => ({ kind: 'present' as const, item })),
    ...unfinished.filter(hasLeft).map((item) => ({ kind: 'left' as const, item })),
  ];
  // Without absentees there is no heading either, so its count is at least 1.
  if (absent.length === 0) return rows;
  rows.push({ kind: 'heading', count: absent.length });
  return rows.concat(absent.map((item) => ({ kind: 'absent', item })));
}
