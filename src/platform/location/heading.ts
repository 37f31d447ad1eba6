import { EventBroadcaster } from './eventBroadcaster';

/** Apple's phones tell the direction in a field of their own, and only after asking the person. */
interface OrientationEvent extends DeviceOrientationEvent {
  webkitCompassHeading?: number;
}
interface OrientationPermission {
  requestPermission?: () => Promise<PermissionState>;
}

/** Where the upper edge of the phone points to, in degrees from north, clockwise. */
export const headingStream = new EventBroadcaster<number>();

const eventNames = ['deviceorientationabsolute', 'deviceorientation'] as const;

/** Call it in answer to a tap: some phones ask the person first, and only then. */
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

/** None for a reading that is relative to where the phone lay at first. */
export function parseHeading({
  absolute,
  alpha,
  webkitCompassHeading,
}: Pick<OrientationEvent, 'absolute' | 'alpha' | 'webkitCompassHeading'>): number | undefined {
  if (webkitCompassHeading !== undefined) return webkitCompassHeading;
  return absolute && alpha !== null ? (360 - alpha) % 360 : undefined;
}
