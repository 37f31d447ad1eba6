import { EventBroadcaster } from '../location/eventBroadcaster';
import { StepDetector } from './StepDetector';

/** Some phones ask the person first, in answer to a tap, and anew after each start of the page. */
interface MotionPermission {
  requestPermission?: () => Promise<PermissionState>;
}

/** How many steps were made since the last time. */
export const stepStream = new EventBroadcaster<number>();

export type StepPermission = 'unasked' | 'granted' | 'refused';

/** What the phone has answered last. One that asks nobody grants it. */
let permission: Promise<StepPermission> | undefined;

export function getStepPermission(): Promise<StepPermission> {
  return (
    permission ?? Promise.resolve(readMotionPermission().requestPermission ? 'unasked' : 'granted')
  );
}

/** Call it in answer to a tap. */
export function askForSteps(): Promise<StepPermission> {
  permission = ask(readMotionPermission());
  return permission;
}

const readMotionPermission = (): MotionPermission =>
  'DeviceMotionEvent' in window ? (DeviceMotionEvent as unknown as MotionPermission) : {};

async function ask(motion: MotionPermission): Promise<StepPermission> {
  try {
    const answer = (await motion.requestPermission?.()) ?? 'granted';
    return answer === 'granted' ? 'granted' : 'refused';
  } catch (error) {
    console.debug('steps not allowed:', error);
    return 'refused';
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
