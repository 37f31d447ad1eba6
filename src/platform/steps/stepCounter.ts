import { EventBroadcaster } from '../location/eventBroadcaster';
import { StepDetector } from './StepDetector';

/** Some phones ask the person first, in answer to a tap, and anew after each start of the page. */
interface MotionPermission {
  requestPermission?: () => Promise<PermissionState>;
}

/** How many steps were made since the last time. */
export const stepStream = new EventBroadcaster<number>();

/** Call it in answer to a tap. False for a phone that has no such sensor or must not tell. */
export async function askForSteps(): Promise<boolean> {
  if (!('DeviceMotionEvent' in window)) return false;
  const { requestPermission } = DeviceMotionEvent as unknown as MotionPermission;
  try {
    return !requestPermission || (await requestPermission()) === 'granted';
  } catch (error) {
    console.debug('steps not allowed:', error);
    return false;
  }
}

let detector: StepDetector | undefined;

export function startStepCounting(): void {
  detector = new StepDetector();
  window.addEventListener('devicemotion', handleMotion);
}

export function stopStepCounting(): void {
  window.removeEventListener('devicemotion', handleMotion);
}

function handleMotion({ accelerationIncludingGravity: force, timeStamp }: DeviceMotionEvent): void {
  // A computer sends one event without any measure.
  if (typeof force?.x !== 'number') return;
  const steps = detector?.add(force.x, force.y ?? 0, force.z ?? 0, timeStamp) ?? 0;
  if (steps > 0) stepStream.emit(steps);
}
