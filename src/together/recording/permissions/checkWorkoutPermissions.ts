import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { locationProvider } from '#/platform/location/locationProvider';
import { locationTracker } from '#/platform/location/locationTracker';
import { getStepPermission } from '#/platform/steps/stepCounter';
import { type PermissionGuideKind, showPermissionGuide } from './permissionGuideSheet';

/** What a browser answers when the phone doesn't look for its position. */
const positionUnavailable = '2';
const stepGuideShownKey = 'hasShowStepCounterAuth';

/** In the order in which people are led through them. */
const missing: Record<PermissionGuideKind, () => Promise<boolean>> = {
  location: async () => !(await locationProvider.checkLocationPermission()),
  gps: async () =>
    !(await findFirstPoint()) &&
    locationProvider.locationErrorStream.latestValue?.code === positionUnavailable,
  // A workout does without steps, so the person is told once.
  sport: async () =>
    (await getStepPermission()) === 'refused' &&
    !(await appKeyValueCache.readKeyValueBool(stepGuideShownKey)),
};

/** Whoever has only just allowed it, or come to the map, waits a moment. */
async function findFirstPoint() {
  if (!locationTracker.newestPoint) {
    await locationProvider.getCurrentLocation();
    await locationTracker.start();
  }
  return locationTracker.newestPoint;
}

/**
 * Leads the person through all that the phone must still allow. True when nothing was missing: whoever
 * had to allow something starts the workout anew.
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
