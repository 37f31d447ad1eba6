/*
 * Runs the permission requests against a simulated browser, while refusals go into the app's
 * key-value cache on a fake IndexedDB. The mocks share two variables: `browser` holds the current
 * statuses, and `answer` is what a request turns an undecided permission into. Tests change these
 * before a call, then check the result and which dialogs appeared.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, it, vi } from 'vitest';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import {
  getPlatformPermissionStatus,
  type PlatformPermission,
  type PlatformPermissionStatus,
  requestPlatformPermission,
} from '#/platform/permissions/permissions';
import { checkPermissionStatuses, requestAppPermissions } from './appPermissions';
import { showPermissionRationaleDialog, showSettingsGuide } from './permissionDialog';

vi.mock('#/platform/permissions/permissions');
vi.mock('./permissionDialog');
// The page list stays the same, so the calling page counts as open and the explanation isn't
// skipped.
vi.mock('#/navigation/navigator', () => ({ navigation: { getPages: () => [{ id: 1 }] } }));

let browser: Partial<Record<PlatformPermission, PlatformPermissionStatus>>;
/** The user's answer to the browser's question. */
let answer: PlatformPermissionStatus;
let lastBox = 0;

beforeEach(async () => {
  vi.clearAllMocks();
  browser = {};
  answer = 'granted';
  vi.mocked(getPlatformPermissionStatus).mockImplementation(
    async (permission) => browser[permission] ?? 'denied',
  );
  vi.mocked(requestPlatformPermission).mockImplementation(async (permission) => {
    // Only an undecided permission takes on the answer. A blocked one stays blocked, like in a
    // browser that no longer asks.
    if ((browser[permission] ?? 'denied') === 'denied') browser[permission] = answer;
    return browser[permission] ?? 'denied';
  });
  vi.mocked(showPermissionRationaleDialog).mockResolvedValue('right');
  // A new box for each test: a refusal stored by an earlier one would turn 'denied' into
  // 'permanentlyDenied'.
  await appKeyValueCache.openKeyValueBox(`permissions ${++lastBox}`);
});

it('shows no dialog for permissions that are granted or not needed', async () => {
  browser.camera = 'granted';
  // The first two kinds have no platform permission and count as granted, so only the camera's
  // status matters.
  expect(await requestAppPermissions(['saveToGallery', 'mediaRead', 'camera'])).toMatchObject({
    allGranted: true,
  });
  expect(showPermissionRationaleDialog).not.toHaveBeenCalled();
});

it('asks the browser only after the user agrees', async () => {
  vi.mocked(showPermissionRationaleDialog).mockResolvedValue(undefined);
  expect(await requestAppPermissions(['camera'])).toMatchObject({ allGranted: false });
  expect(requestPlatformPermission).not.toHaveBeenCalled();
  // Declining the app's own dialog stores no refusal, so the status stays 'denied' and the next
  // attempt can still ask.
  expect(await checkPermissionStatuses(['camera'])).toEqual(new Map([['camera', 'denied']]));

  vi.mocked(showPermissionRationaleDialog).mockResolvedValue('right');
  expect(await requestAppPermissions(['camera'])).toMatchObject({ allGranted: true });
});

it('explains permissions that can be asked for before blocked ones', async () => {
  browser.microphone = 'permanentlyDenied';
  await requestAppPermissions(['microphone', 'camera']);
  // The blocked microphone is left out of the explanation as long as another permission can still
  // be asked for.
  expect(showPermissionRationaleDialog).toHaveBeenCalledExactlyOnceWith(['camera'], {
    hasSettingsHint: false,
  });
  // The request itself still covers both kinds, in the caller's order.
  expect(vi.mocked(requestPlatformPermission).mock.calls).toEqual([['microphone'], ['camera']]);
});

it('shows the way to the settings after a refusal', async () => {
  answer = 'denied';
  await requestAppPermissions(['location']);
  expect(showSettingsGuide).not.toHaveBeenCalled();
  // The browser still reports 'denied' here; the stored refusal raises it to 'permanentlyDenied'.
  expect(await checkPermissionStatuses(['location'])).toEqual(
    new Map([['location', 'permanentlyDenied']]),
  );

  browser.geolocation = 'permanentlyDenied';
  // Stands for a user who allows it while the guide is open. The statuses are read again
  // afterwards, so the request ends as granted.
  vi.mocked(showSettingsGuide).mockImplementation(async () => {
    browser.geolocation = 'granted';
  });
  expect(await requestAppPermissions(['location'])).toMatchObject({ allGranted: true });
  expect(showPermissionRationaleDialog).toHaveBeenLastCalledWith(['location'], {
    hasSettingsHint: true,
  });
});
