/*
 * Checks the texts, the order and the limit of the people listed around a user who stands at the
 * lake.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { wgs84ToGcj02 } from '#/platform/location/datum';
import { EventNearbyUserUpdatedSchema } from '#/proto/gen/together_pb';
import { listStrangers } from './peopleOnWay';

const lake = { latitude: 30.25, longitude: 120.14 };
const metresPerDegree = 111_195;

/** A person north of the lake: distance in metres, speed in metres per second. */
function meet(id: string, metres: number, speed = 0) {
  // Moving along the meridian makes the distance easy to set: 1006 m are about 0.00905 degrees of
  // latitude.
  const locationWgs84 = { ...lake, latitude: lake.latitude + metres / metresPerDegree };
  const record = { locationWgs84, speedMetersPerSecond: speed };
  return { profile: { id, nickname: id }, record };
}

/**
 * The user's position is converted like those of the others, or the offset between the two datums
 * would count as distance.
 */
const list = (nearbyUsers: MessageInitShape<typeof EventNearbyUserUpdatedSchema>['nearbyUsers']) =>
  listStrangers(create(EventNearbyUserUpdatedSchema, { nearbyUsers }), 'me', wgs84ToGcj02(lake));

// The pace is the speed times 3.6: 0.2 m/s gives 0.72 km/h.
test.each([
  [300.5, 0, '300m', '0km/h'],
  [1006, 0.2, '1.01km', '0.72km/h'],
  [12_345, 5, '12.35km', '18km/h'],
])('describes a person %d m away at %d m/s', (metres, speed, nearness, pace) => {
  expect(list([meet('ann', metres, speed)])).toMatchObject([
    { name: 'ann', nearness, speed: pace },
  ]);
});

test('lists each stranger once, without the user', () => {
  // The second entry for `ben` replaces the first, so he is 90 m away, and `ann` precedes him by
  // id.
  const people = list([meet('me', 5), meet('ben', 70.5), meet('ann', 50.5), meet('ben', 90.5)]);
  expect(people.map(({ id, nearness }) => `${id} ${nearness}`)).toEqual(['ann 50m', 'ben 90m']);
  expect(list([{ profile: { id: 'hidden' } }])).toEqual([]);
});

test('shows at most twenty strangers', () => {
  // The ids run from `u10` to `u34`. With two digits each, their order as text is also their order
  // by distance.
  const crowd = Array.from({ length: 25 }, (_, index) => meet(`u${10 + index}`, 10 + index));
  expect(list(crowd).map(({ id }) => id)).toEqual(crowd.slice(0, 20).map((one) => one.profile.id));
});
