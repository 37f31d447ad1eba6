import { create, toBinary } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { decodeMessage } from './decodeMessage';
import { messageFromProtoJson, messageToProtoJson } from './fieldNumberJson';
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

it.each([
  [30.2, 120.1, 1_700_000_000n, true, true],
  [0, 120.1, 0n, true, true],
  [0, 0, 253_402_300_799n, false, true],
  [Number.NaN, 120.1, 253_402_300_800n, false, false],
  [30.2, Number.NEGATIVE_INFINITY, -(2n ** 63n), false, false],
  [90.1, 120.1, 0n, false, true],
])('reads %d, %d and second %d', (latitude, longitude, seconds, isPlace, isTime) => {
  const message = walk(latitude, longitude, seconds);
  const sent = decodeMessage(EventSchema, toBinary(EventSchema, message));
  const stored = messageFromProtoJson(EventSchema, messageToProtoJson(EventSchema, message));
  for (const read of [sent, stored]) {
    const { timestamp, choice } = read ?? {};
    const users = choice?.case === 'nearbyUserUpdated' ? choice.value.nearbyUsers : [];
    expect(users.map(({ record }) => record?.locationWgs84 !== undefined)).toEqual([isPlace]);
    expect(timestamp !== undefined).toBe(isTime);
  }
});

it.each([
  ['12.5', '12.5'],
  ['', ''],
  ['free', '--'],
  ['NaN', '--'],
])('reads a price of "%s" as "%s"', (value, text) => {
  const bytes = toBinary(PlanSchema, create(PlanSchema, { price: { value } }));
  expect(decodeMessage(PlanSchema, bytes).price?.value).toBe(text);
});
