/*
 * Checks that `decodeTrack` accepts numbers and numeric text, and that bad data leads to fewer
 * points or none, but not to an error.
 */
import { expect, test } from 'vitest';
import { wgs84ToGcj02 } from '#/platform/location/datum';
import { decodeTrack } from './track';

const encode = (value: unknown) => new TextEncoder().encode(JSON.stringify(value));

test('converts tracks to GCJ-02, and skips invalid positions', () => {
  const start = { latitude: 30.25, longitude: 120.13 };
  // Of these five entries two survive: text without a number and `null` give NaN, and latitude 130
  // is beyond the pole.
  const track = decodeTrack(
    encode([
      { lat: 30.25, lng: 120.13 },
      { lat: '30.25', lng: '120.13' },
      { lat: 'x' },
      { lat: 130, lng: 120 },
      null,
    ]),
  );
  expect(track).toEqual([wgs84ToGcj02(start), wgs84ToGcj02(start)]);
});

// These fail at different steps: the length check, the JSON parser and the check for an array.
test.each([
  ['no bytes', new Uint8Array()],
  ['cut off', new TextEncoder().encode('[{"lat":30')],
  ['no list', encode({ lat: 30, lng: 120 })],
])('returns an empty track for invalid data: %s', (_, bytes) => {
  expect(decodeTrack(bytes)).toEqual([]);
});
