/*
 * Sends positions, steps, ticks and pauses through `updateMetrics` and checks the totals. Short
 * cases fold a few changes from a fresh state with `run`, so their figures can be worked out by
 * hand. Longer ones use `record`, which plays a made walk tick by tick through the parser and
 * `filterGpsPoint`, and compare the result mostly with the walk's known length. State passes from
 * change to change, so their order matters.
 */
import { expect, it } from 'vitest';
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
import { drawLegs, type MadeWalk, makeWalk } from '../../../../sandbox/walker/madeWalk';
import { testWalks } from '../../../../sandbox/walker/testWalks';
import { createActivityRecord, type LocalActivityRecord } from '../store/localActivity';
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

/**
 * Leaves `isSpeedMeasured` unset, so `measureWayBySpeed` gives undefined and the way comes from
 * places or steps. Without `now`, the point's own time also serves as the phone's clock.
 */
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
/**
 * Changes the duration only. The average speed follows with the next position or steps, so a tick
 * has to come before them.
 */
const time = (seconds: number): MetricsChange => ({ type: 'time', duration: seconds * 1000 });
const steps = (seconds: number, count: number): MetricsChange => ({
  type: 'steps',
  count,
  now: start + seconds * 1000,
  body,
});

const begin = () => beginMetrics(createActivityRecord('w1', new Date(start)));
const run = (...changes: MetricsChange[]) => changes.reduce<WorkoutMetrics>(updateMetrics, begin());

it('computes distance, speeds and energy', () => {
  const { activity } = run(at(0, 0), time(36), at(36, 36), time(72), at(72, 72, { speed: 1.5 }));
  expect(activity.totalDistanceMeter).toBeCloseTo(72, 1);
  expect(activity.avgSpeed).toBeCloseTo(1, 2);
  expect(activity.maxSpeed).toBe(1.5);
  expect(activity.activeCalories).toBeCloseTo(2 * 75 * 0.01 * 3 * 1000, 3);
});

it('counts nothing for a pause, whatever its distance and duration', () => {
  const before = run(at(0, 0), time(10), at(10, 10), steps(10, 12), { type: 'pause' });
  const later = [at(3610, 900, { elevationMeter: 50 }), steps(3614, 3)];
  const { activity } = later.reduce(updateMetrics, before);
  // The pause removed the previous point, so the jump to 900 m only starts a new segment. The
  // three steps come 4 s after it, more than `positionGapMs`, and add 0.415 × 1.8 m = 0.747 m
  // each.
  expect(activity.totalDistanceMeter).toBeCloseTo(10 + 3 * 0.747, 1);
  expect(activity.totalElevationMeter).toBe(0);
  expect(activity.activeCalories).toBe(before.activity.activeCalories);
  expect(activity.totalStepCount).toBe(15);
});

it('fills gaps between positions with steps, and counts nothing twice', () => {
  // The 3 steps at 2 s are too close to the position to add way and raise only the step count. The
  // other 34 add both.
  const beneathTrees = run(at(0, 0), time(30), steps(2, 3), steps(4, 4), steps(30, 30));
  expect(beneathTrees.activity.totalStepCount).toBe(37);
  expect(beneathTrees.activity.totalDistanceMeter).toBeCloseTo(34 * 0.747, 3);
  const inTheOpen = updateMetrics(beneathTrees, at(31, 31));
  // The 31 m are added to the total at the previous position, which was 0, and not to the 25.4 m
  // from steps. The larger sum wins.
  expect(inTheOpen.activity.totalDistanceMeter).toBeCloseTo(31, 1);
});

it('keeps a workout that has only steps', () => {
  const { activity } = run(time(60), steps(1, 2), steps(60, 98));
  expect(activity.avgSpeed).toBeCloseTo(74.7 / 60, 3);
  expect(isActivityLongEnough(activity)).toBe(true);
});

// 5 m/s are 18 km/h, a ride. A climb of 5 m in 100 m is 2.9°, below the 4° of a climbing ride, and
// 10 m are 5.7°. Downhill counts as flat.
it.each([
  [2, 0, 3],
  [3, 0, 11.2],
  [5, 5, 6],
  [5, 10, 12],
  [5, -10, 6],
  [0, 10, 0],
  [0.29, 0, 0],
])('computes the energy for %d m/s on a slope of %d %%', (speed, climb, coefficient) => {
  expect(sportCoefficient(speed, climb, 100)).toBe(coefficient);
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

it('counts no energy for a few moves and steps in an hour', () => {
  // Two steps count for at most 2 s each: 75 kg × 4 / 3600 h × 3 × 1000 = 250. The position adds
  // no energy, as 20 m in an hour are slower than `minSpeed`.
  const { activity } = run(at(0, 0), steps(0, 1), time(3600), steps(3600, 2), at(3600, 20));
  expect(activity.activeCalories).toBeLessThan(1000);
});

type MadeWalkName = keyof typeof testWalks;

it.each<[MadeWalkName, maxPercent: number, maxWithoutSpeed?: number]>([
  ['straight', 1],
  ['bends', 1],
  ['tunnel', 1],
  ['ride', 1],
  ['drift', 4],
  ['run', 4],
  ['pocket', 4],
  ['street', 4],
  ['stroll', 4, 8],
  ['jog', 4, 6],
  ['lunch', 4, 13],
])(
  'finds the true length and energy of a made walk: %s',
  (name, maxPercent, maxWithoutSpeed = maxPercent) => {
    const { metres } = testWalks[name];
    const findError = (phone: Phone) =>
      100 * Math.abs(record(testWalks[name], phone).totalDistanceMeter / metres - 1);
    expect(findError({})).toBeLessThan(maxPercent);
    // The filter accepts a point that is more than 10 s older than the last one, and the segment
    // across the change then lasts 0 s, not a negative time.
    expect(findError({ clockChange: -3600 })).toBeLessThan(maxPercent);
    expect(findError({ countsSteps: false })).toBeLessThan(maxPercent);
    expect(findError({ tellsSpeed: false })).toBeLessThan(maxWithoutSpeed);
    const countEnergy = (phone: Phone) => record(testWalks[name], phone).activeCalories;
    expect(countEnergy({ tellsSpeed: false }) / countEnergy({})).toBeCloseTo(1, 1);
  },
);

it('recognises a ride whose pedalling counts as steps, also without a measured speed', () => {
  const expected = record(testWalks.pocket);
  // 1.3 a second means 769 ms each, a plausible pace for steps. `addPosition` leaves them out
  // because the speed reaches 15 km/h.
  const ride = record(testWalks.pocket, { tellsSpeed: false, pedalsPerSecond: 1.3 });
  expect(ride.totalDistanceMeter / expected.totalDistanceMeter).toBeCloseTo(1, 1);
  expect(ride.activeCalories / expected.activeCalories).toBeCloseTo(1, 1);
});

it.each<MadeWalkName>(['bench', 'town'])('adds less than 50 m in an hour of rest: %s', (name) => {
  const { metres } = testWalks[name];
  for (const tellsSpeed of [true, false]) {
    const { totalDistanceMeter } = record(testWalks[name], { tellsSpeed });
    expect(Math.abs(totalDistanceMeter - metres)).toBeLessThan(50);
  }
});

// The made-up speed at rest, `second % 0.7`, stays below `maxRestSpeed`, so the rest is still
// recognised. Two ticks of 999 ms make 1998 ms, just short of the filter's minimum of 2000 ms.
it.each<[string, MadeWalkName, Phone]>([
  ['in good order', 'straight', {}],
  ['somewhat sooner than each second', 'straight', { everyMs: 999 }],
  ['also during an hour of rest', 'bench', {}],
  ['with one that is 600 m away', 'straight', { falseSecond: 900 }],
  ['with a clock that is set back by an hour', 'straight', { clockChange: -3600 }],
  [
    'without the speed, with a clock that is set back',
    'straight',
    { clockChange: -3600, tellsSpeed: false },
  ],
  ['with a clock that is set ahead by an hour', 'straight', { clockChange: 3600 }],
  [
    'with some speed also at rest',
    'bench',
    { tellSpeed: (speed, second) => speed || second % 0.7 },
  ],
  [
    'often without the speed',
    'straight',
    { tellSpeed: (speed, second) => (second % 6 < 4 ? 0 : speed) },
  ],
])('counts the same way and energy with positions that come %s', (_, name, phone) => {
  const { totalDistanceMeter, activeCalories } = record(testWalks[name], phone);
  expect(totalDistanceMeter / 3000).toBeCloseTo(1, 2);
  // 75 kg × 3 × 1000 for 0.64 h of walking, which fits 3000 m at about 1.3 m/s.
  expect(activeCalories / 144_000).toBeCloseTo(1, 1);
});

it.each<[MadeWalkName, Phone]>([
  ['street', {}],
  ['street', { countsSteps: false }],
  ['drift', { countsSteps: false }],
])(
  'finds the true length of a walk on a phone that tells the speed now and then: %s, %j',
  (name, phone) => {
    const tellSpeed = (speed: number, second: number) => (second % 6 < 4 ? null : speed);
    const { totalDistanceMeter } = record(testWalks[name], { ...phone, tellSpeed });
    expect(Math.abs(totalDistanceMeter / testWalks[name].metres - 1)).toBeLessThan(0.04);
  },
);

it('counts a very slow climb', () => {
  const climb = makeWalk({ line: drawLegs([120.2, 30.2], [[10, 900]]), speed: 0.35 });
  expect(record(climb).totalDistanceMeter / climb.metres).toBeCloseTo(1, 2);
  // Without steps, the last metres look like a rest.
  const { totalDistanceMeter } = record(climb, { countsSteps: false });
  // At 0.35 m/s, a minute covers 21 m, less than the 30 m of `minStayReach`. A later position
  // beyond that reach makes up for the skipped way, but at the end none follows.
  expect(totalDistanceMeter / climb.metres).toBeGreaterThan(0.98);
});

it('counts the height of hills, and not the errors of a phone on a flat way', () => {
  const climb = (hill: number) => {
    // The first positions often come without a height.
    const heightAt = (second: number) =>
      second < 30
        ? 0
        : 1890 +
          hill * Math.sin(second / 250) ** 2 +
          3 * Math.sin(second / 20) +
          Math.sin(second * 2);
    // The positions span 7852 s and a hill takes 250π, or 785 s. That makes ten hills, so 60 m
    // each give 600 m.
    const points = Array.from({ length: 3927 }, (_, index) =>
      at(index * 2, index * 2.6, { elevationMeter: heightAt(index * 2) }),
    );
    return run(...points).activity.totalElevationMeter;
  };
  // The two waves swing by up to 8 m together, but smoothing over 50 m flattens the fast one, so
  // the rise stays below `minClimb`.
  expect(climb(0)).toBeLessThan(10);
  expect(climb(60) / 600).toBeCloseTo(1, 1);
});

/**
 * The defaults in `record` make `{}` a phone that tells its speed, counts steps and has a steady
 * clock.
 */
interface Phone {
  tellsSpeed?: boolean;
  countsSteps?: boolean;
  /** Phones count the pedalling of a rider as steps. */
  pedalsPerSecond?: number;
  /** Changes the speed that the phone measures. */
  tellSpeed?: (speed: number, second: number) => number | null;
  everyMs?: number;
  /** In this second, the position jumps 600 m to the north. */
  falseSecond?: number;
  /** In seconds, half-way. */
  clockChange?: number;
}

/** The figures at the end of the walk. */
function record(
  walk: MadeWalk,
  {
    tellsSpeed = true,
    countsSteps = true,
    pedalsPerSecond = 0,
    tellSpeed = (speed) => speed,
    everyMs = 1000,
    falseSecond,
    clockChange = 0,
  }: Phone = {},
): LocalActivityRecord {
  let metrics = begin();
  let previous = createEmptyTrackPoint(new Date(start));
  let earlier: CurrentLocation[] = [];
  let stepsBefore = 0;
  for (let ms = 0; ms <= walk.seconds * 1000; ms += everyMs) {
    const second = ms / 1000;
    metrics = updateMetrics(metrics, time(second));
    const reading = walk.readAt(second);
    // The tick above still counts. `stepsBefore` stays as it is, so the next reading brings the
    // steps of the whole gap.
    if (!reading) continue;
    const { longitude, accuracy, elevationMeter, steps: stepCount } = reading;
    // Compares exactly, so `falseSecond` must fall on a tick. With an `everyMs` of 999, second 900
    // never comes.
    const latitude = reading.latitude + (second === falseSecond ? 600 / metersPerDegree : 0);
    const isChanged = second > walk.seconds / 2;
    const timestamp = reading.time.getTime() + (isChanged ? clockChange * 1000 : 0);
    const pedals = (pedalsPerSecond * everyMs) / 1000;
    const change = { count: stepCount - stepsBefore + pedals, now: timestamp, body };
    stepsBefore = stepCount;
    // Steps go before the position, which uses up the stepped metres for the segment it ends.
    if (countsSteps) metrics = updateMetrics(metrics, { type: 'steps', ...change });

    const speed = tellsSpeed ? tellSpeed(reading.speed, second) : null;
    const coords = { latitude, longitude, accuracy, altitude: elevationMeter, speed };
    const fix = parseCurrentLocation({ coords, timestamp } as GeolocationPosition, earlier);
    // Holds fixes that the filter drops, too. After the clock is set back, the difference is
    // negative, so earlier fixes stay in the list.
    earlier = [...earlier.filter((one) => timestamp - one.time.getTime() <= speedSpanMs), fix];
    const point = toTrackPoint(fix);
    const situation = { status: 'ongoing' as const, elapsedSeconds: Math.floor(second), previous };
    if (!filterGpsPoint(point, situation).isAccepted) continue;
    // Moves on only with accepted points, so a false position can't become the one that the next
    // is compared with.
    previous = point;
    metrics = updateMetrics(metrics, { type: 'position', point, body });
  }
  return metrics.activity;
}
