/*
 * Checks which ways to return a ticket are offered at a given number of hours before the start,
 * and how the remaining time is written. Each case builds a campaign from a few terms, lists its
 * options and compares them as short strings of kind, road and terms.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { CampaignSchema } from '#/proto/gen/peltra/campaign_pb';
import { formatTimeLeft } from './formatTimeLeft';
import { listRefundOptions } from './refundOptions';

/**
 * Months count from 0, so this is 20 May at 09:00 local time.
 */
const start = new Date(2026, 4, 20, 9);
/**
 * Negative hours lie after the start: before(-1) is 10:00 on the same day.
 */
const before = (hours: number) => new Date(start.getTime() - hours * 3_600_000);

interface Terms {
  tiers?: [hoursBefore: number, refundPercent: number][];
  /** Hours before the start until which a refund needs no approval. */
  quit?: number;
  isWaiting?: boolean;
}

/**
 * The tier and the free deadline both end 24 hours before the start, on 19 May at 09:00. At that
 * very moment the full tier is over, as it needs an earlier time, while the deadline still holds,
 * as it includes its last moment. Hence 'quote' beside 'confirm'.
 */
const policy: Terms = { tiers: [[24, 50]], quit: 24 };
const full = '05月19日09:00前申请退款，退款比例100%';
const half = '05月20日09:00前申请退款，退款比例50%';

// Columns: name, terms, hours left until the start, expected options in order.
it.each<[string, Terms, number, string[]]>([
  ['waiting for a place', { ...policy, isWaiting: true }, 2, ['waiting confirm ']],
  ['all comes back', policy, 25, [`voluntary confirm ${full}`, 'arranged confirm']],
  ['a part comes back', policy, 23, [`voluntary quote ${half}`, 'arranged reason']],
  ['at the deadline itself', policy, 24, [`voluntary quote ${half}`, 'arranged confirm']],
  ['the campaign has begun', policy, -1, ['arranged reason']],
  [
    'the earliest tier counts',
    {
      ...policy,
      tiers: [
        [3, 10],
        [24, 50],
      ],
    },
    2,
    [`voluntary quote ${half}`, 'arranged reason'],
  ],
  [
    'all comes back, but the organiser is asked',
    { ...policy, quit: 48 },
    25,
    [`voluntary reason ${full}`, 'arranged reason'],
  ],
  [
    'free to leave until the start',
    { quit: 0 },
    1,
    ['voluntary confirm 05月20日09:00前申请退款，退款比例100%', 'arranged confirm'],
  ],
  [
    'free to leave until a day before the start',
    { quit: 24 },
    25,
    [`voluntary confirm ${full}`, 'arranged confirm'],
  ],
  ['no policy, and too late', { quit: 24 }, 1, ['arranged reason']],
])('%s', (_, { tiers = [], quit = 0, isWaiting = false }, hoursLeft, expected) => {
  // Without tiers the items are empty, and the quit deadline alone decides until when everything
  // comes back. With quit at 0 that deadline is the start itself.
  const campaign = create(CampaignSchema, {
    startTime: timestampFromDate(start),
    quitDeadline: timestampFromDate(before(quit)),
    refundPolicy: {
      items: tiers.map(([hoursBefore, refundPercent]) => ({ hoursBefore, refundPercent })),
    },
  });
  const options = listRefundOptions(campaign, isWaiting, before(hoursLeft));
  // The terms of 'arranged' are a fixed text, so they are left out of the comparison.
  expect(
    options.map(({ kind, road, terms }) =>
      kind === 'arranged' ? `${kind} ${road}` : `${kind} ${road} ${terms}`,
    ),
  ).toEqual(expected);
});

// 3725 seconds are 1 hour, 2 minutes and 5 seconds. Hours don't roll over into days: 90061 seconds
// give 25 hours.
it.each([
  [3725, ' 1: 2: 5'],
  [90_061, '25: 1: 1'],
  [0, ' 0: 0: 0'],
  [Number.NaN, '--'],
])('%i seconds are left as "%s"', (seconds, text) => {
  expect(formatTimeLeft(seconds)).toBe(text);
});
