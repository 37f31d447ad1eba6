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

/** Permissions that the browser asks for. The other kinds need none: a picker or a download does the work. */
const platformPermissions: Partial<Record<AppPermissionKind, PlatformPermission>> = {
  location: 'geolocation',
  locationAlways: 'geolocation',
  camera: 'camera',
  microphone: 'microphone',
  notification: 'notifications',
};

/** Only reads the statuses: shows no dialog and doesn't ask the user. */
export async function checkPermissionStatuses(
  kinds: readonly AppPermissionKind[],
): Promise<PermissionStatuses> {
  const statuses: PermissionStatuses = new Map();
  for (const kind of kinds) statuses.set(kind, await resolvePermissionStatus(kind));
  return statuses;
}

/**
 * Explains why the app needs the missing permissions, then lets the browser ask. If the browser no longer asks, shows
 * how to allow them in the settings. Shows no explanation if the calling page has closed meanwhile.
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

/** Asks without an explanation: use it where the page has already given one. */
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

/** After one refusal the status is `permanentlyDenied`, since the browser may not ask again. */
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
