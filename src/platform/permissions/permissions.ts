export type PlatformPermission = 'geolocation' | 'camera' | 'microphone' | 'notifications';

/** After `denied` the browser can still ask the user. `restricted`: the browser doesn't have the feature. */
export type PlatformPermissionStatus = 'granted' | 'denied' | 'permanentlyDenied' | 'restricted';

const statusOfState: Record<PermissionState, PlatformPermissionStatus> = {
  granted: 'granted',
  prompt: 'denied',
  denied: 'permanentlyDenied',
};

/** Granted since the page was loaded. */
const allowed = new Set<PlatformPermission>();

export async function getPlatformPermissionStatus(
  permission: PlatformPermission,
): Promise<PlatformPermissionStatus> {
  if (!isOffered(permission)) return 'restricted';
  const state = await readState(permission);
  return state === 'prompt' && allowed.has(permission) ? 'granted' : statusOfState[state];
}

/** 'prompt' also when the browser can't tell the state. */
async function readState(permission: PlatformPermission): Promise<PermissionState> {
  try {
    return (await navigator.permissions.query({ name: permission as PermissionName })).state;
  } catch {
    return 'prompt';
  }
}

/** Lets the browser ask the user, unless they have already answered. */
export async function requestPlatformPermission(
  permission: PlatformPermission,
): Promise<PlatformPermissionStatus> {
  const status = await getPlatformPermissionStatus(permission);
  if (status !== 'denied') return status;
  if (await ask(permission)) {
    allowed.add(permission);
    return 'granted';
  }
  return getPlatformPermissionStatus(permission);
}

function isOffered(permission: PlatformPermission): boolean {
  if (permission === 'geolocation') return 'geolocation' in navigator;
  if (permission === 'notifications') return 'Notification' in window;
  return navigator.mediaDevices !== undefined;
}

/** Returns false when the user refuses. A missing camera or position isn't a refusal: the caller will notice it. */
async function ask(permission: PlatformPermission): Promise<boolean> {
  if (permission === 'notifications') return (await Notification.requestPermission()) === 'granted';
  if (permission === 'geolocation') {
    return new Promise((resolve) => {
      navigator.geolocation.getCurrentPosition(
        () => resolve(true),
        ({ code, PERMISSION_DENIED }) => resolve(code !== PERMISSION_DENIED),
        // With 0, Safari reports a timeout without asking the user. The time starts after their answer.
        { maximumAge: Number.POSITIVE_INFINITY, timeout: 1 },
      );
    });
  }
  try {
    const stream = await navigator.mediaDevices.getUserMedia(
      permission === 'camera' ? { video: true } : { audio: true },
    );
    for (const track of stream.getTracks()) track.stop();
    return true;
  } catch (error) {
    return !(error instanceof DOMException && error.name === 'NotAllowedError');
  }
}
