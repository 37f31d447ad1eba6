/*
 * Checks the position helpers with fixed numbers: how `GeoPoint` normalizes its input, the shift
 * between WGS-84 and GCJ-02 with its way back, and the distance text. The functions ending in
 * `Pair` take and return the longitude first, whereas `GeoPoint` and the tables here begin with
 * the latitude.
 */
import { expect, it } from 'vitest';
import { isInsideChina } from './china';
import {
  gcj02ToWgs84,
  gcj02ToWgs84Pair,
  toWgs84Message,
  wgs84ToGcj02,
  wgs84ToGcj02Pair,
} from './datum';
import { distanceKmText } from './distance';
import { GeoPoint } from './geoPoint';

// Longitudes wrap into -180 to 180 with 180 itself excluded, so 540 becomes -180. Latitudes are
// clamped: 95 becomes 90.
it.each([
  [30, 180, 30, -180],
  [30, -180, 30, -180],
  [30, 190, 30, -170],
  [30, -190, 30, 170],
  [30, 540, 30, -180],
  [95, 10, 90, 10],
  [-100, 10, -90, 10],
])('normalizes %d, %d to %d, %d', (latitude, longitude, expectedLatitude, expectedLongitude) => {
  const point = new GeoPoint(latitude, longitude);
  expect([point.latitude, point.longitude]).toEqual([expectedLatitude, expectedLongitude]);
});

it('converts Beijing by the known offset and back', () => {
  const [longitude, latitude] = wgs84ToGcj02Pair(116.4, 39.9);
  expect(longitude).toBeCloseTo(116.406243, 6);
  expect(latitude).toBeCloseTo(39.901404, 6);

  // The way back is an approximation: it misses the start by 0.0000005 degrees of longitude, a few
  // centimetres.
  const [longitudeBack, latitudeBack] = gcj02ToWgs84Pair(longitude, latitude);
  expect(longitudeBack).toBeCloseTo(116.4000005, 7);
  expect(latitudeBack).toBeCloseTo(39.9000001, 7);
});

// The last row matters because 0, 0 stands for "no position" and has to stay that after a
// conversion.
it.each([
  ['Hangzhou', 30.2489, 120.2052, true],
  ['Haikou', 20.02, 110.35, true],
  ['Taipei', 25.0, 121.5, false],
  ['Berlin', 50, 10, false],
  ['a corner of two boxes', 29.5297, 73.1246, false],
  ['no position', 0, 0, false],
])('converts positions in China only: %s', (_, latitude, longitude, isShifted) => {
  expect(isInsideChina(longitude, latitude)).toBe(isShifted);
  const gcj02 = wgs84ToGcj02({ latitude, longitude });
  // An exact comparison works, since positions outside the boxes pass through without any
  // arithmetic.
  expect(gcj02.latitude !== latitude).toBe(isShifted);
  const wgs84 = gcj02ToWgs84(gcj02);
  expect(wgs84.latitude).toBeCloseTo(latitude, 4);
  expect(wgs84.longitude).toBeCloseTo(longitude, 4);
  expect(toWgs84Message(gcj02).latitude).toBe(wgs84.latitude);
});

it('measures the distance from Shanghai to Beijing', () => {
  const shanghai = { latitude: 31.2304, longitude: 121.4737 };
  expect(distanceKmText(shanghai, { latitude: 39.9042, longitude: 116.4074 })).toBe('1067.3');
  expect(distanceKmText(shanghai, shanghai)).toBe('0.0');
});
