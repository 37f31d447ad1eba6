/*
 * Tests which city maps `keepRouteMaps` keeps, depending on the network and the user's answers.
 * The mocks share the `phone` object, where each question takes the next answer and each kept map
 * is recorded. The permission itself goes through the real cache on a fake IndexedDB.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, it, vi } from 'vitest';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import type { MapCity } from '#/platform/map/keptCities';
import { DownloadPermission, readDownloadPermission } from './downloadPermission';
import { findCorners, keepRouteMaps } from './keepRouteMaps';

/**
 * `vi.mock` calls are moved above the imports, so the object they use has to be hoisted as well.
 */
const phone = vi.hoisted(() => ({
  kept: [] as MapCity[],
  isOnWifi: false,
  answers: [] as (string | undefined)[],
}));
vi.mock('#/platform/device/connection', () => ({ isOnFreeNetwork: () => phone.isOnWifi }));
vi.mock('#/platform/map/keptCities', () => ({
  /** Hangzhou borders on Huzhou in the north. */
  findMapCity: async ({ latitude }: { latitude: number }) =>
    latitude < 30.5 ? { cityCode: '330100' } : { cityCode: '330500' },
  listKeptCities: async () => phone.kept,
  keepCity: async (city: MapCity) => phone.kept.push(city),
}));
vi.mock('../../routes', () => ({ openOfflineMapQuestion: async () => phone.answers.shift() }));

/**
 * The latitudes lie on both sides of 30.5, so the route touches both cities of the mock.
 */
const across = [
  { latitude: 30.2, longitude: 120 },
  { latitude: 30.8, longitude: 120.2 },
];
/**
 * `findMapCity` returns only the last two codes. The first is kept in addition, so a permitted
 * route gives three maps.
 */
const all = ['000', '330100', '330500'];

beforeEach(async () => {
  // A new box for each test keeps a stored `always` from answering the questions of the next one.
  await appKeyValueCache.openKeyValueBox(`test ${Math.random()}`);
});

it.each([
  { name: 'on Wi-Fi without a question', isOnWifi: true, answers: [], kept: all },
  { name: 'after one question for both cities', answers: [DownloadPermission.once], kept: all },
  { name: 'not, when the question is closed', answers: [undefined], kept: [] },
])('keeps the maps of a route $name', async ({ isOnWifi = false, answers, kept }) => {
  Object.assign(phone, { kept: [], isOnWifi, answers: [...answers] });
  await keepRouteMaps(across);
  expect(phone.kept.map(({ cityCode }) => cityCode)).toEqual(kept);
  expect(phone.answers).toEqual([]);
});

it('asks again for each route until the answer is "always"', async () => {
  const { once, always } = DownloadPermission;
  Object.assign(phone, { isOnWifi: false, answers: [once, undefined, always] });
  // The answers give 3, 0 and 3 maps. None is left for the fourth route, which still gets its 3
  // because `always` was stored.
  for (const kept of [3, 0, 3, 3]) {
    phone.kept = [];
    await keepRouteMaps(across);
    expect(phone.kept).toHaveLength(kept);
  }
  expect(await readDownloadPermission()).toBe(always);
});

it('finds the four corners of the box around a route', () => {
  expect(findCorners(across)).toHaveLength(4);
  // The box spans 30.2 to 30.8 and 120 to 121, so this corner combines two points and is not on
  // the route itself.
  expect(findCorners([...across, { latitude: 30.5, longitude: 121 }])).toContainEqual({
    latitude: 30.8,
    longitude: 121,
  });
});
