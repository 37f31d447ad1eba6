import { EventBroadcaster } from '../location/eventBroadcaster';
import { StepDetector } from './StepDetector';

/** Some browsers ask the person first, in answer to a tap. */
interface MotionPermission {
  requestPermission?: () => Promise<PermissionState>;
}

/** How many steps were made since the last time. */
export const stepStream = new EventBroadcaster<number>();

export type StepPermission = 'unasked' | 'granted' | 'refused';

/** What the person has answered since the page began. */
let permission: Promise<StepPermission> | undefined;

/** A browser that asks nobody grants it. */
export async function getStepPermission(): Promise<StepPermission> {
  if (!readMotionPermission().requestPermission) return 'granted';
  // The question may still be open.
  const answer = await permission;
  // The person may have been to the settings meanwhile.
  const kept = await readKeptAnswer();
  if (kept === 'prompt') return answer ?? 'unasked';
  return kept === 'granted' ? 'granted' : 'refused';
}

/** True when the browser asks no more: only its settings allow it then. */
export const isStepRefusalKept = async (): Promise<boolean> =>
  (await readKeptAnswer()) === 'denied';

/** Some browsers keep no answer, and ask anew after each start. */
async function readKeptAnswer(): Promise<PermissionState> {
  try {
    const name = 'accelerometer' as PermissionName;
    return (await navigator.permissions.query({ name })).state;
  } catch {
    return 'prompt';
  }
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
