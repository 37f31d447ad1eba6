/*
 * Tests what `decodeMessage` removes, replaces or keeps. Every test encodes a message with
 * `toBinary` and decodes the bytes again, because the mending happens after the library has read
 * them. The values sit on both sides of each limit.
 */
import { create, toBinary } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { decodeMessage } from './decodeMessage';
import { CampaignSchema, type InsurancePlanCode } from './gen/peltra/campaign_pb';
import { UserBaseProfileSchema } from './gen/peltra/person_pb';
import { PlanSchema } from './gen/subscription_pb';
import { EventSchema } from './gen/together_pb';

const walk = (latitude: number, longitude: number, seconds: bigint) =>
  create(EventSchema, {
    timestamp: { seconds },
    choice: {
      case: 'nearbyUserUpdated',
      value: { nearbyUsers: [{ record: { locationWgs84: { latitude, longitude } } }] },
    },
  });

// Place and time are judged separately. Latitude 0 with longitude 120.1 lies on the equator and
// stays; only two zeros mean "not set". Second 253402300799 is the last one kept, and the next is
// removed.
it.each([
  [30.2, 120.1, 1_700_000_000n, true, true],
  [0, 120.1, 0n, true, false],
  [0, 0, 253_402_300_799n, false, true],
  [Number.NaN, 120.1, 253_402_300_800n, false, false],
  [30.2, Number.NEGATIVE_INFINITY, -(2n ** 63n), false, false],
  [90.1, 120.1, -62_135_596_800n, false, false],
])('reads %d, %d and second %d', (latitude, longitude, seconds, isPlace, isTime) => {
  const bytes = toBinary(EventSchema, walk(latitude, longitude, seconds));
  const { timestamp, choice } = decodeMessage(EventSchema, bytes);
  const users = choice.case === 'nearbyUserUpdated' ? choice.value.nearbyUsers : [];
  // The list keeps its one user in every row; only the coordinates inside the record go.
  expect(users.map(({ record }) => record?.locationWgs84 !== undefined)).toEqual([isPlace]);
  expect(timestamp !== undefined).toBe(isTime);
});

// The text `NaN` converts to a number that isn't finite, so it ends as "--" just like `free`.
it.each([
  ['12.5', '12.5'],
  ['', ''],
  ['free', '--'],
  ['NaN', '--'],
])('reads a price of "%s" as "%s"', (value, text) => {
  const bytes = toBinary(PlanSchema, create(PlanSchema, { price: { value } }));
  expect(decodeMessage(PlanSchema, bytes).price?.value).toBe(text);
});

// With only a year, month and day are 0 and count as unknown. The day -9 fails because the
// smallest part must be at least 0.
it.each([
  [{ year: 1996, month: 2, day: 9 }, true],
  [{ year: 1996 }, true],
  [{ year: 10_000, month: 2, day: 9 }, false],
  [{ year: 1996, month: 13, day: 9 }, false],
  [{ year: 1996, month: 2, day: -9 }, false],
])('reads the birthday %j', (birthday, isKept) => {
  const bytes = toBinary(UserBaseProfileSchema, create(UserBaseProfileSchema, { birthday }));
  expect(decodeMessage(UserBaseProfileSchema, bytes).birthday !== undefined).toBe(isKept);
});

// Enum numbers aren't mended, so 99 must come through unchanged.
it('keeps an insurance plan that is newer than the app', () => {
  const insurancePlanCode = 99 as InsurancePlanCode;
  const bytes = toBinary(CampaignSchema, create(CampaignSchema, { insurancePlanCode }));
  expect(decodeMessage(CampaignSchema, bytes).insurancePlanCode).toBe(insurancePlanCode);
});
