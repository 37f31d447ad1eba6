/*
 * Checks that the used route survives a simulated reload, that clearing it empties the storage,
 * and that `forgetUsedRoute` removes both the value and the stored copy.
 */
import 'fake-indexeddb/auto';
import { create } from '@bufbuild/protobuf';
import { expect, it, vi } from 'vitest';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { GeoPoint } from '#/platform/location/geoPoint';
import { ListIntelligenceResponse_ItemSchema, PointSchema } from '#/proto/gen/route_pb';
import { keepUsedRoute } from './keepUsedRoute';
import { forgetUsedRoute, type RouteOnMap, usedRoute, usedRouteKey } from './routeChoice';

const route: RouteOnMap = {
  id: 'r1',
  title: '宝石山看日出',
  lengthMetres: 2210,
  track: [new GeoPoint(30.25, 120.14), new GeoPoint(30.26, 120.15)],
  points: [create(PointSchema, { id: 'p1' })],
  intelligence: [create(ListIntelligenceResponse_ItemSchema, { thumbUpCount: 3 })],
};
/** Earlier versions could store impossible positions. */
const misplacedPoint = create(PointSchema, {
  id: 'p1',
  locationGcj02: { latitude: Number.NaN, longitude: 120.14 },
});
const readStored = () => userKeyValueCache.readKeyValueString(usedRouteKey);

/** Simulates a reload: only the stored route remains. */
function reload(stop: () => void): () => void {
  // Stop first. Otherwise the subscription would see the undefined value and erase the stored
  // route that the test wants to restore.
  stop();
  usedRoute.setValue(undefined);
  return keepUsedRoute();
}

it('restores the used route after a reload, until the user gives it up or logs out', async () => {
  await userKeyValueCache.openKeyValueBox('u1');
  let stop = keepUsedRoute();
  // Stored with a NaN latitude, yet expected back equal to `route`, whose point has no position.
  // Reading must therefore drop the impossible position and keep the point.
  usedRoute.setValue({ ...route, points: [misplacedPoint] });
  await vi.waitFor(async () => expect(await readStored()).not.toBe(''));
  stop = reload(stop);
  await vi.waitFor(() => expect(usedRoute.getValue()).toEqual(route));

  usedRoute.setValue(undefined);
  await vi.waitFor(async () => expect(await readStored()).toBe(''));
  usedRoute.setValue(route);
  await vi.waitFor(async () => expect(await readStored()).not.toBe(''));
  // With the writer stopped, the empty storage below must be the work of `forgetUsedRoute` itself.
  stop();
  await forgetUsedRoute();
  expect([usedRoute.getValue(), await readStored()]).toEqual([undefined, '']);
});
