import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { locationProvider } from '#/platform/location/locationProvider';
import { locationTracker } from '#/platform/location/locationTracker';
import { getStepPermission } from '#/platform/steps/stepCounter';
import { type PermissionGuideKind, showPermissionGuide } from './permissionGuideSheet';

/** The browser's error code when location services are off. */
const positionUnavailable = '2';
const stepGuideShownKey = 'hasShowStepCounterAuth';

/** The user is guided through them in this order. */
const missing: Record<PermissionGuideKind, () => Promise<boolean>> = {
  location: async () => !(await locationProvider.checkLocationPermission()),
  gps: async () =>
    !(await findFirstPoint()) &&
    locationProvider.locationErrorStream.latestValue?.code === positionUnavailable,
  // Steps are optional, so ask once only.
  sport: async () =>
    (await getStepPermission()) === 'refused' &&
    !(await appKeyValueCache.readKeyValueBool(stepGuideShownKey)),
};

/** Right after the permission was given, the first position may take a moment. */
async function findFirstPoint() {
  if (!locationTracker.newestPoint) {
    await locationProvider.getCurrentLocation();
    await locationTracker.start();
  }
  return locationTracker.newestPoint;
}

/**
 * Guides the user through missing permissions. Returns true only when none was missing. Otherwise the user taps the
 * start button again.
 */
export async function checkWorkoutPermissions(): Promise<boolean> {
  let isReady = true;
  for (const kind of Object.keys(missing) as PermissionGuideKind[]) {
    if (!(await missing[kind]())) continue;
    isReady = false;
    if (kind === 'sport') await appKeyValueCache.putKeyValue(stepGuideShownKey, true);
    if (!(await showPermissionGuide(kind))) break;
  }
  return isReady;
}
