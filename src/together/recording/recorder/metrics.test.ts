import { describe, expect, it } from 'vitest';
import {
  type CurrentLocation,
  parseCurrentLocation,
  speedSpanMs,
} from '#/platform/location/currentLocation';
import {
  createEmptyTrackPoint,
  type TrackPoint,
  toTrackPoint,
} from '#/platform/location/trackPoint';
import { createActivityRecord } from '../store/localActivity';
import { profileBodyInfoFromProfile } from './bodyInfo';
import { filterGpsPoint } from './filterGpsPoint';
import {
  beginMetrics,
  isActivityLongEnough,
  type MetricsChange,
  sportCoefficient,
  updateMetrics,
  type WorkoutMetrics,
} from './metrics';

const start = Date.parse('2026-05-01T08:00:00+08:00');
const body = profileBodyInfoFromProfile(undefined);
const metersPerDegree = 111_194.9;

const at = (seconds: number, meters: number, changes: Partial<TrackPoint> = {}): MetricsChange => ({
  type: 'position',
  body,
  point: {
    longitude: 120.1,
    latitude: 30.2 + meters / metersPerDegree,
    time: new Date(start + seconds * 1000),
    elevationMeter: 0,
    speed: 1,
    bearing: 0,
    accuracy: 5,
    ...changes,
  },
});
const time = (seconds: number): MetricsChange => ({ type: 'time', duration: seconds * 1000 });
const steps = (seconds: number, count: number): MetricsChange => ({
  type: 'steps',
  count,
  now: start + seconds * 1000,
  body,
});

const begin = () => beginMetrics(createActivityRecord('w1', new Date(start)));
const run = (...changes: MetricsChange[]) => changes.reduce<WorkoutMetrics>(updateMetrics, begin());

it('counts the way, its climb, its speeds and what it costs', () => {
  const { activity } = run(
    at(0, 0),
    time(36),
    at(36, 36, { elevationMeter: 8 }),
    time(72),
    at(72, 72, { elevationMeter: 3, speed: 1.5 }),
  );
  expect(activity.totalDistanceMeter).toBeCloseTo(72, 1);
  expect(activity.avgSpeed).toBeCloseTo(1, 2);
  expect(activity).toMatchObject({ maxSpeed: 1.5, totalElevationMeter: 8 });
  expect(activity.activeCalories).toBeCloseTo(2 * 75 * 0.01 * 3 * 1000, 3);
});

it('counts nothing for a pause, however far somebody went and for however long', () => {
  const before = run(at(0, 0), time(10), at(10, 10), steps(10, 12), { type: 'pause' });
  const later = [at(3610, 900, { elevationMeter: 50 }), steps(3614, 3)];
  const { activity } = later.reduce(updateMetrics, before);
  expect(activity.totalDistanceMeter).toBeCloseTo(10 + 3 * 0.747, 1);
  expect(activity.totalElevationMeter).toBe(0);
  expect(activity.activeCalories).toBe(before.activity.activeCalories);
  expect(activity.totalStepCount).toBe(15);
});

it('fills with steps what positions miss, and counts nothing twice', () => {
  const beneathTrees = run(at(0, 0), time(30), steps(2, 3), steps(4, 4), steps(30, 30));
  expect(beneathTrees.activity.totalStepCount).toBe(37);
  expect(beneathTrees.activity.totalDistanceMeter).toBeCloseTo(34 * 0.747, 3);
  const inTheOpen = updateMetrics(beneathTrees, at(31, 31));
  expect(inTheOpen.activity.totalDistanceMeter).toBeCloseTo(31, 1);
});

it('keeps a workout that only steps have counted', () => {
  const { activity } = run(time(60), steps(1, 2), steps(60, 98));
  expect(activity.avgSpeed).toBeCloseTo(74.7 / 60, 3);
  expect(isActivityLongEnough(activity)).toBe(true);
});

it.each([
  [2, 0, 3],
  [3, 0, 11.2],
  [5, 5, 6],
  [5, 10, 12],
  [5, -10, 6],
  [0, 10, 0],
])('knows what %d m/s on a slope of %d %% cost', (speed, climb, coefficient) => {
  const [from, to] = [0, climb].map((elevationMeter) => ({ speed, elevationMeter }));
  expect(from && to && sportCoefficient(from, to, 100)).toBe(coefficient);
});

it.each([
  [9.9, 500, 2, false],
  [10, 49.9, 2, false],
  [10, 50, 2, true],
  [60, 100, 0, false],
])('judges whether %d s and %d m at %d m/s are worth keeping', (seconds, meters, speed, isLong) => {
  const activity = createActivityRecord('w1', new Date(start));
  const figures = { duration: seconds * 1000, totalDistanceMeter: meters, maxSpeed: speed };
  expect(isActivityLongEnough({ ...activity, ...figures })).toBe(isLong);
});

describe('on made walks of an hour', () => {
  const seeds = [1, 2, 3, 4, 5];

  it.each(seeds)('finds the true distance within 1 %% (%d)', (seed) => {
    const { counted, truth } = walk({ speed: 1.3, drift: 0, seed });
    expect(Math.abs(counted - truth) / truth).toBeLessThan(0.01);
  });

  it.each(seeds)('finds it within 4 %% when positions drift by 3 m (%d)', (seed) => {
    const { counted, truth } = walk({ speed: 1.3, drift: 3, seed });
    expect(Math.abs(counted - truth) / truth).toBeLessThan(0.04);
  });

  it.each(seeds)('adds less than 50 m for somebody on a bench (%d)', (seed) => {
    expect(walk({ speed: 0, drift: 3, seed }).counted).toBeLessThan(50);
    expect(walk({ speed: 0, drift: 3, seed, ownSpeed: 0.2 }).counted).toBeLessThan(50);
  });

  it.each(seeds)('follows somebody who climbs slowly (%d)', (seed) => {
    const { counted, truth } = walk({ speed: 0.35, drift: 0, seed });
    expect(Math.abs(counted - truth) / truth).toBeLessThan(0.05);
  });
});

interface MadeWalk {
  speed: number;
  /** How far the positions lie beside the true ones; satellites take minutes to change that. */
  drift: number;
  seed: number;
  /** As the phone tells it; most tell none. */
  ownSpeed?: number;
}

function walk({ speed, drift, seed, ownSpeed }: MadeWalk): { truth: number; counted: number } {
  const hour = 3600;
  const driftSeconds = 120;
  const random = seedRandom(seed);
  const stray = () => (random() + random() + random() + random() - 2) * Math.sqrt(3);
  const keep = Math.exp(-1 / driftSeconds);
  const move = (value: number) => value * keep + stray() * drift * Math.sqrt(1 - keep ** 2);

  let metrics = begin();
  let previous = createEmptyTrackPoint(new Date(start));
  let earlier: CurrentLocation[] = [];
  let [north, east, northDrift, eastDrift, direction, bend] = [0, 0, 0, 0, 0, 0];
  for (let second = 0; second <= hour; second += 1) {
    if (second % 20 === 0) bend = (random() - 0.5) / 5;
    direction += bend * speed;
    north += Math.cos(direction) * speed;
    east += Math.sin(direction) * speed;
    northDrift = move(northDrift);
    eastDrift = move(eastDrift);

    const latitude = 30.2 + (north + northDrift) / metersPerDegree;
    const narrowing = Math.cos((30.2 / 180) * Math.PI);
    const longitude = 120.1 + (east + eastDrift) / metersPerDegree / narrowing;
    const coords = { latitude, longitude, accuracy: 8, speed: ownSpeed ?? null };
    const timestamp = start + second * 1000;
    const fix = parseCurrentLocation({ coords, timestamp } as GeolocationPosition, earlier);
    earlier = [...earlier.filter((one) => timestamp - one.time.getTime() <= speedSpanMs), fix];

    const point = toTrackPoint(fix);
    metrics = updateMetrics(metrics, time(second));
    const situation = { status: 'ongoing' as const, elapsedSeconds: second, previous };
    if (!filterGpsPoint(point, situation).isAccepted) continue;
    previous = point;
    metrics = updateMetrics(metrics, { type: 'position', point, body });
  }
  return { truth: hour * speed, counted: metrics.activity.totalDistanceMeter };
}

function seedRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}
