import { EventBroadcaster } from '../location/eventBroadcaster';
import { StepDetector } from './StepDetector';

/** Safari asks for a permission, and only in a tap. */
interface MotionPermission {
  requestPermission?: () => Promise<PermissionState>;
}

/** Emits the number of new steps. */
export const stepStream = new EventBroadcaster<number>();

export type StepPermission = 'unasked' | 'granted' | 'refused';

/** The user's answer since the page was loaded. */
let permission: Promise<StepPermission> | undefined;

/** Always granted in a browser that doesn't ask. */
export async function getStepPermission(): Promise<StepPermission> {
  if (!readMotionPermission().requestPermission) return 'granted';
  // Wait while the browser still asks.
  const answer = await permission;
  // The user may have changed the permission in the settings.
  const kept = await readKeptAnswer();
  if (kept === 'prompt') return answer ?? 'unasked';
  return kept === 'granted' ? 'granted' : 'refused';
}

/** True when the browser won't ask again: the user can only allow it in the settings. */
export const isStepRefusalKept = async (): Promise<boolean> =>
  (await readKeptAnswer()) === 'denied';

/** 'prompt' when the browser stores no answer, and asks again after each start. */
async function readKeptAnswer(): Promise<PermissionState> {
  try {
    const name = 'accelerometer' as PermissionName;
    return (await navigator.permissions.query({ name })).state;
  } catch {
    return 'prompt';
  }
}

/** Call it in a tap. */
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
  // Computers send one event without values.
  if (typeof force?.x !== 'number') return;
  const steps = detector?.add(force.x, force.y ?? 0, force.z ?? 0, timeStamp) ?? 0;
  if (steps > 0) stepStream.emit(steps);
}
