import { EventBroadcaster } from './eventBroadcaster';

/** Safari has the compass heading in a field of its own, and asks for a permission. */
interface OrientationEvent extends DeviceOrientationEvent {
  webkitCompassHeading?: number;
}
interface OrientationPermission {
  requestPermission?: () => Promise<PermissionState>;
}

/** The compass direction of the phone's upper edge: degrees from north, clockwise. */
export const headingStream = new EventBroadcaster<number>();

const eventNames = ['deviceorientationabsolute', 'deviceorientation'] as const;

/** Call it in a tap: some browsers ask for the permission, and only then. */
export async function startHeading(): Promise<void> {
  if (!('DeviceOrientationEvent' in window)) return;
  const { requestPermission } = DeviceOrientationEvent as OrientationPermission;
  const answer = await requestPermission?.().catch(() => 'denied');
  if (answer === 'denied') return;
  for (const name of eventNames) window.addEventListener(name, handleOrientation);
}

export function stopHeading(): void {
  for (const name of eventNames) window.removeEventListener(name, handleOrientation);
}

function handleOrientation(event: Event): void {
  const heading = parseHeading(event as OrientationEvent);
  if (heading !== undefined) headingStream.emit(heading);
}

/** Undefined for a reading that isn't relative to north. */
export function parseHeading({
  absolute,
  alpha,
  webkitCompassHeading,
}: Pick<OrientationEvent, 'absolute' | 'alpha' | 'webkitCompassHeading'>): number | undefined {
  if (webkitCompassHeading !== undefined) return webkitCompassHeading;
  return absolute && alpha !== null ? (360 - alpha) % 360 : undefined;
}
