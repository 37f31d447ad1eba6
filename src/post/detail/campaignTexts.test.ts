/*
 * Checks the wording of times and deadlines and the price range over a campaign's groups, each
 * with a table of inputs and expected results.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { CampaignSchema } from '#/proto/gen/peltra/campaign_pb';
import { ListCampaignDetailsResponse_DetailSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { formatCampaignTimeRange, formatDeadline, readPriceRange } from './campaignTexts';

// The second row ends at the same clock time a day later, so it is the day that decides whether
// the end is written in full. Strings without an offset are read as local time.
it.each([
  ['2026-05-16T09:00', '2026-05-16T16:30', '05.16 周六 09:00-16:30'],
  ['2026-12-06T08:05', '2026-12-07T08:05', '12.06 周天 08:05 - 12.07 周一 08:05'],
])('writes the time from %s to %s', (start, end, text) => {
  const campaign = {
    startTime: timestampFromDate(new Date(start)),
    endTime: timestampFromDate(new Date(end)),
  };
  expect(formatCampaignTimeRange(campaign)).toBe(text);
});

// Months count from zero here: 4 is May and 11 is December.
it.each([
  [new Date(2024, 4, 18, 9, 5), '周六 05.18 09:05'],
  [new Date(2024, 11, 1, 20), '周天 12.01 20:00'],
])('writes the deadline %s', (time, text) => {
  expect(formatDeadline(time)).toBe(text);
});

// Prices come in yuan and the range is in fen: 12.5 becomes 1250 and 99 becomes 9900, whatever
// their order. No groups give undefined, which differs from a free campaign's 0 to 0.
it.each([
  [['30', '12.5', '99'], { min: 1250, max: 9900 }],
  [['0'], { min: 0, max: 0 }],
  [[], undefined],
])('finds the prices between %o', (prices, range) => {
  const groups = prices.map((value) =>
    Object.assign(create(ListCampaignDetailsResponse_DetailSchema), {
      campaignInfo: create(CampaignSchema, { price: { value } }),
    }),
  );
  expect(readPriceRange(groups)).toEqual(range);
});
