export type PlatformPermission = 'geolocation' | 'camera' | 'microphone' | 'notifications';

/** `denied` can still be asked for, `restricted` is what this browser doesn't have. */
export type PlatformPermissionStatus = 'granted' | 'denied' | 'permanentlyDenied' | 'restricted';

const statusOfState: Record<PermissionState, PlatformPermissionStatus> = {
  granted: 'granted',
  prompt: 'denied',
  denied: 'permanentlyDenied',
};

/** What the person has allowed since the page began. */
const allowed = new Set<PlatformPermission>();

export async function getPlatformPermissionStatus(
  permission: PlatformPermission,
): Promise<PlatformPermissionStatus> {
  if (!isOffered(permission)) return 'restricted';
  const state = await readState(permission);
  return state === 'prompt' && allowed.has(permission) ? 'granted' : statusOfState[state];
}

/** Some browsers tell it only to those who ask for the thing itself. */
async function readState(permission: PlatformPermission): Promise<PermissionState> {
  try {
    return (await navigator.permissions.query({ name: permission as PermissionName })).state;
  } catch {
    return 'prompt';
  }
}

/** Lets the browser ask the person, unless the answer is known. */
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

/**
 * False when the person refuses. A missing camera or position is no refusal: whatever needs it finds
 * that out by itself.
 */
async function ask(permission: PlatformPermission): Promise<boolean> {
  if (permission === 'notifications') return (await Notification.requestPermission()) === 'granted';
  if (permission === 'geolocation') {
    return new Promise((resolve) => {
      navigator.geolocation.getCurrentPosition(
        () => resolve(true),
        ({ code, PERMISSION_DENIED }) => resolve(code !== PERMISSION_DENIED),
        { maximumAge: Number.POSITIVE_INFINITY, timeout: 0 },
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
