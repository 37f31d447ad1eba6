/*
 * Checks that the lowest and highest price of a list of groups are found and converted from
 * decimal text to whole fen.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { CampaignSchema } from '#/proto/gen/peltra/campaign_pb';
import { ListCampaignDetailsResponse_DetailSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { readPriceRange } from './priceRange';

// The text '12.5' becomes 1250 fen, whatever its position. A single price is both ends of the
// range, 0 is a valid price, and no groups give undefined.
it.each([
  [['30', '12.5', '99'], { min: 1250, max: 9900 }],
  // As a floating-point number this is 1998.9999999999998 fen.
  [['19.99'], { min: 1999, max: 1999 }],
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
