import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { navigation } from '#/navigation/navigator';
import {
  getPlatformPermissionStatus,
  type PlatformPermission,
  type PlatformPermissionStatus,
  requestPlatformPermission,
} from '#/platform/permissions/permissions';
import { showTextToast } from '../toast/toasts';
import { showPermissionRationaleDialog, showSettingsGuide } from './permissionDialog';
import { type AppPermissionKind, permissionRationaleTexts } from './permissionTexts';

type PermissionStatuses = Map<AppPermissionKind, PlatformPermissionStatus>;

export interface PermissionRequestResult {
  statuses: PermissionStatuses;
  allGranted: boolean;
}

/** What the browser asks the person for. The other kinds are free: a picker or a download does them. */
const platformPermissions: Partial<Record<AppPermissionKind, PlatformPermission>> = {
  location: 'geolocation',
  locationAlways: 'geolocation',
  camera: 'camera',
  microphone: 'microphone',
  notification: 'notifications',
};

/** Nothing is shown and nothing is asked. */
export async function checkPermissionStatuses(
  kinds: readonly AppPermissionKind[],
): Promise<PermissionStatuses> {
  const statuses: PermissionStatuses = new Map();
  for (const kind of kinds) statuses.set(kind, await resolvePermissionStatus(kind));
  return statuses;
}

/**
 * Says why the app needs the kinds that are missing and lets the phone ask for them. Where it asks no
 * more, the person learns how to allow them. Once the calling page has closed, no dialog shows.
 */
export async function requestAppPermissions(
  kinds: readonly AppPermissionKind[],
): Promise<PermissionRequestResult> {
  const caller = navigation.getPages().at(-1);
  const statuses = await checkPermissionStatuses(kinds);
  const denied = kinds.filter((kind) => statuses.get(kind) === 'denied');
  const blocked = kinds.filter((kind) => statuses.get(kind) === 'permanentlyDenied');
  const hasSettingsHint = denied.length === 0;
  const missing = hasSettingsHint ? blocked : denied;

  if (missing.length > 0) {
    const isCallerOpen = navigation.getPages().some(({ id }) => id === caller?.id);
    if (!isCallerOpen) return newResult(statuses);
    const answer = await showPermissionRationaleDialog(missing, { hasSettingsHint });
    if (answer !== 'right') return newResult(statuses);
  }

  return askExplained(kinds, hasSettingsHint ? blocked : []);
}

/** For whoever has said already why the app needs it. */
export async function requestExplainedPermission(kind: AppPermissionKind): Promise<boolean> {
  const isBlocked = (await resolvePermissionStatus(kind)) === 'permanentlyDenied';
  return (await askExplained([kind], isBlocked ? [kind] : [])).allGranted;
}

async function askExplained(
  kinds: readonly AppPermissionKind[],
  blocked: readonly AppPermissionKind[],
): Promise<PermissionRequestResult> {
  const result = newResult(await askPlatform(kinds));
  if (result.allGranted || blocked.length === 0) return result;
  await showSettingsGuide(blocked);
  return newResult(await checkPermissionStatuses(kinds));
}

function newResult(statuses: PermissionStatuses): PermissionRequestResult {
  return { statuses, allGranted: [...statuses.values()].every((status) => status === 'granted') };
}

/** Who has refused once is told where to allow it, since the phone may not ask again. */
async function resolvePermissionStatus(kind: AppPermissionKind): Promise<PlatformPermissionStatus> {
  const permission = platformPermissions[kind];
  if (!permission) return 'granted';
  const status = await getPlatformPermissionStatus(permission);
  const isRefused = status === 'denied' && (await wasPermissionRequested(kind));
  return isRefused ? 'permanentlyDenied' : status;
}

async function wasPermissionRequested(kind: AppPermissionKind): Promise<boolean> {
  return (await appKeyValueCache.readKeyValueBool(requestedKey(kind))) ?? false;
}

const requestedKey = (kind: AppPermissionKind) => `${kind}_requested`;

async function askPlatform(kinds: readonly AppPermissionKind[]): Promise<PermissionStatuses> {
  const statuses: PermissionStatuses = new Map();
  for (const kind of kinds) {
    const permission = platformPermissions[kind];
    if (!permission) continue;
    const status = await requestPlatformPermission(permission);
    statuses.set(kind, status);
    if (status === 'restricted') {
      showTextToast(`当前浏览器无法使用${permissionRationaleTexts[kind].title}`);
    } else if (status !== 'granted') {
      await appKeyValueCache.putKeyValue(requestedKey(kind), true);
    }
  }
  return statuses;
}
