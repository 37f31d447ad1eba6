/*
 * Checks which guides appear before a workout, in which order, and whether the workout may start.
 * The location tracker, the step counter and the guide sheet are mocked, while the key-value cache
 * is real and runs on a fake IndexedDB, because it remembers that the step guide was shown.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, it, vi } from 'vitest';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { emptyCurrentLocation } from '#/platform/location/currentLocation';
import { locationProvider } from '#/platform/location/locationProvider';
import { getStepPermission, type StepPermission } from '#/platform/steps/stepCounter';
import { checkWorkoutPermissions } from './checkWorkoutPermissions';
import { type PermissionGuideKind, showPermissionGuide } from './permissionGuideSheet';

// This tracker never has a point, so the check for GPS always goes on to the last location error.
vi.mock('#/platform/location/locationTracker', () => ({
  locationTracker: { start: async () => {} },
}));
vi.mock('#/platform/steps/stepCounter');
vi.mock('./permissionGuideSheet');

let lastBox = 0;

beforeEach(async () => {
  vi.clearAllMocks();
  vi.mocked(showPermissionGuide).mockResolvedValue(true);
  // A new box for each test, or the remembered step guide of one test would hide it in the next.
  await appKeyValueCache.openKeyValueBox(`workout permissions ${++lastBox}`);
});

function usePhone(hasLocation: boolean, steps: StepPermission, errorCode?: string) {
  vi.spyOn(locationProvider, 'checkLocationPermission').mockResolvedValue(hasLocation);
  vi.spyOn(locationProvider, 'getCurrentLocation').mockResolvedValue(emptyCurrentLocation);
  vi.mocked(getStepPermission).mockResolvedValue(steps);
  locationProvider.locationErrorStream.latestValue = errorCode
    ? { code: errorCode, message: '' }
    : undefined;
}

const listShown = () => vi.mocked(showPermissionGuide).mock.calls.map(([kind]) => kind);

// An unasked step permission needs no guide, only a refused one. Of the error codes, "2" leads to
// the GPS guide and "3" doesn't.
it.each<[Parameters<typeof usePhone>, PermissionGuideKind[]]>([
  [[true, 'granted'], []],
  [[true, 'unasked'], []],
  [[true, 'granted', '3'], []],
  [[true, 'granted', '2'], ['gps']],
  [
    [false, 'refused'],
    ['location', 'sport'],
  ],
])('leads people with the phone %j through %j', async (phone, guides) => {
  usePhone(...phone);
  expect(await checkWorkoutPermissions()).toBe(guides.length === 0);
  expect(listShown()).toEqual(guides);
});

// The first round shows both guides and remembers the one for steps, so the second shows the
// location alone. With the location given, the refused steps no longer hold up the start.
it('tells once that steps are missing, and about the position each time', async () => {
  usePhone(false, 'refused');
  await checkWorkoutPermissions();
  await checkWorkoutPermissions();
  expect(listShown()).toEqual(['location', 'sport', 'location']);

  usePhone(true, 'refused');
  expect(await checkWorkoutPermissions()).toBe(true);
});

it('stops when the person closes a guide', async () => {
  usePhone(false, 'refused');
  // Undefined is the answer of a closed sheet. The loop ends there, so the guide for steps isn't
  // reached.
  vi.mocked(showPermissionGuide).mockResolvedValue(undefined);
  expect(await checkWorkoutPermissions()).toBe(false);
  expect(listShown()).toEqual(['location']);
});
