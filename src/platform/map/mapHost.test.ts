/*
 * Runs a request through `findWalkingWay` against a fake service that checks the positions it
 * receives and sends them back, so both directions of the conversion are covered for each datum.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { wgs84ToGcj02 } from '../location/datum';
import { distanceKm } from '../location/distance';
import { GeoPoint } from '../location/geoPoint';

const gate = new GeoPoint(30.2263, 120.1147);
const peak = new GeoPoint(30.2417, 120.1731);

afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

it.each([
  { datum: 'gcj02', toApp: (point: GeoPoint) => point },
  { datum: 'wgs84', toApp: wgs84ToGcj02 },
])('converts positions for a map service that uses $datum', async (host) => {
  // `mapHost` reads its settings once, when it is loaded. Without a fresh module registry and the
  // late import below, the second case would still run with the datum of the first.
  vi.resetModules();
  vi.stubEnv('VITE_MAP_DATUM', host.datum);
  vi.stubEnv('VITE_MAP_URL', 'http://maps.test/');
  vi.stubGlobal('fetch', async (url: string) => {
    const { searchParams } = new URL(url);
    const points = ['from', 'to'].map((name) => {
      const [latitude = 0, longitude = 0] = (searchParams.get(name) ?? '').split(',').map(Number);
      return { latitude, longitude };
    });
    // A mismatch throws inside `fetch`, which rejects `findWalkingWay` and so fails the test.
    for (const [index, place] of [gate, peak].entries()) {
      const { latitude, longitude } = points[index] ?? { latitude: 0, longitude: 0 };
      expect(distanceKm(host.toApp(new GeoPoint(latitude, longitude)), place)).toBeLessThan(0.002);
    }
    return Response.json({ points, metres: 6000 });
  });
  const { findWalkingWay } = await import('./findWalkingWay');
  const { points, metres } = await findWalkingWay(gate, peak);
  expect(metres).toBe(6000);
  expect(distanceKm(points[0] as GeoPoint, gate)).toBeLessThan(0.002);
  expect(distanceKm(points[1] as GeoPoint, peak)).toBeLessThan(0.002);
});
