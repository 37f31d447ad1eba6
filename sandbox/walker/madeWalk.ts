import type { TrackPoint } from '#/platform/location/trackPoint';
import type { Position } from '../map/ground.ts';
import { heightAt } from '../map/hills.ts';
import { measureLine } from '../map/walks.ts';
import { seededRandom } from '../random.ts';

/** A simulated walk along a line, with a phone in the pocket. */
export interface WalkPlan {
  line: readonly Position[];
  /** Metres per second. */
  speed: number;
  startedAt?: number;
  /** Rests: metres from the start, and seconds. */
  rests?: readonly (readonly [metres: number, seconds: number])[];
  /** Parts without GPS, in metres from the start. */
  tunnels?: readonly (readonly [from: number, to: number])[];
  /** Max GPS error in metres. It changes slowly. */
  drift?: number;
  /** The typical size of a second GPS error, in metres. It also changes the measured speed by some decimetres. */
  jitter?: number;
  /** The time in which the jitter changes completely. By default, each second has its own. */
  jitterSeconds?: number;
  /** The accuracy that the phone reports, in metres. By default a little more than its errors. */
  accuracy?: number;
  /** The same seed gives the same errors. */
  seed?: string;
}

export interface PhoneReading extends TrackPoint {
  /** The total since the start. The fraction is the step that has begun. */
  steps: number;
}

export interface MadeWalk {
  /** The true length. */
  metres: number;
  /** Includes all rests. */
  seconds: number;
  /** Undefined in a tunnel. After the arrival, the phone stays at the end. */
  readAt(second: number): PhoneReading | undefined;
  readings(everySeconds?: number): PhoneReading[];
}

/** Metres per second: people who are faster ride a bicycle, and make no steps. */
const maxSpeedOnFoot = 4.5;
const metresPerDegree = 111_195;

export function makeWalk({
  line,
  speed,
  startedAt = Date.UTC(2026, 4, 1, 1),
  rests = [],
  tunnels = [],
  drift = 0,
  jitter = 0,
  jitterSeconds = 1,
  accuracy = Math.max(5, jitter) + drift,
  seed = '',
}: WalkPlan): MadeWalk {
  const { metres, placeAt } = measureLine(line);
  const seconds = metres / speed + rests.reduce((sum, [, length]) => sum + length, 0);
  const wander = createWander(seed, drift);
  const shake = createJitter(seed, jitterSeconds);
  const stride = speed > maxSpeedOnFoot ? Number.POSITIVE_INFINITY : 0.45 + 0.2 * speed;

  function findProgress(second: number): { behind: number; isMoving: boolean } {
    let walked = Math.max(0, second);
    for (const [at, length] of rests) {
      if (walked * speed < at) break;
      if (walked < at / speed + length) return { behind: at, isMoving: false };
      walked -= length;
    }
    return { behind: Math.min(metres, walked * speed), isMoving: walked * speed < metres };
  }

  function readAt(second: number): PhoneReading | undefined {
    const { behind, isMoving } = findProgress(second);
    if (tunnels.some(([from, to]) => behind > from && behind < to)) return undefined;
    const place = placeAt(behind);
    const [driftEast, driftNorth] = wander(second);
    const [shakeEast, shakeNorth, shakeSpeed] = shake(second);
    const east = driftEast + (jitter * shakeEast) / Math.SQRT2;
    const north = driftNorth + (jitter * shakeNorth) / Math.SQRT2;
    const shrink = Math.cos((place[1] * Math.PI) / 180);
    return {
      longitude: place[0] + east / metresPerDegree / shrink,
      latitude: place[1] + north / metresPerDegree,
      time: new Date(startedAt + second * 1000),
      elevationMeter: heightAt(place),
      speed: Math.abs((isMoving ? speed : 0) + (jitter && speedError * shakeSpeed)),
      bearing: isMoving ? bearingOf(place, placeAt(behind + 1)) : 0,
      accuracy,
      steps: behind / stride,
    };
  }

  return {
    metres,
    seconds,
    readAt,
    readings(everySeconds = 2) {
      const count = Math.floor(seconds / everySeconds) + 1;
      return Array.from({ length: count }, (_, index) => readAt(index * everySeconds)).filter(
        (reading) => reading !== undefined,
      );
    },
  };
}

/** Periods of the GPS error in minutes: it changes slowly, without jumps. */
const wanderPeriods = [1.7, 4.1, 9.7];

/** The GPS error in metres to the east and to the north, at most `reach`. */
function createWander(seed: string, reach: number): (second: number) => [number, number] {
  const random = seededRandom(`drift ${seed}`);
  const waves = wanderPeriods.map((minutes) => ({
    turn: ((random.chance(0.5) ? 1 : -1) * 2 * Math.PI) / (minutes * 60),
    phase: random.between(0, 2 * Math.PI),
  }));
  const each = reach / waves.length;
  return (second) => [
    waves.reduce((sum, { turn, phase }) => sum + each * Math.cos(phase + turn * second), 0),
    waves.reduce((sum, { turn, phase }) => sum + each * Math.sin(phase + turn * second), 0),
  ];
}

/** In metres per second. */
const speedError = 0.2;

/** Three random numbers that change without jumps, with a mean of 0 and a deviation of 1. */
function createJitter(seed: string, seconds: number) {
  const drawAt = (index: number) => {
    const random = seededRandom(`jitter ${seed} ${index}`);
    return () => random.between(-1, 1) + random.between(-1, 1) + random.between(-1, 1);
  };
  return (second: number): [number, number, number] => {
    const index = Math.floor(second / seconds);
    const share = second / seconds - index;
    const [before, after] = [drawAt(index), drawAt(index + 1)];
    // Without the division, the deviation would be smaller between two draws.
    const mix = () => ((1 - share) * before() + share * after()) / Math.hypot(1 - share, share);
    return [mix(), mix(), mix()];
  };
}

function bearingOf(from: Position, to: Position): number {
  const east = (to[0] - from[0]) * Math.cos((from[1] * Math.PI) / 180);
  return ((Math.atan2(east, to[1] - from[1]) * 180) / Math.PI + 360) % 360;
}

/** Makes a line of straight legs. Each has a direction (degrees from north, clockwise) and a length in metres. */
export function drawLegs(
  start: Position,
  legs: readonly (readonly [degrees: number, metres: number])[],
): Position[] {
  const line = [start];
  let [longitude, latitude] = start;
  for (const [degrees, metres] of legs) {
    const direction = (degrees * Math.PI) / 180;
    const shrink = Math.cos((latitude * Math.PI) / 180);
    longitude += (Math.sin(direction) * metres) / metresPerDegree / shrink;
    latitude += (Math.cos(direction) * metres) / metresPerDegree;
    line.push([longitude, latitude]);
  }
  return line;
}
