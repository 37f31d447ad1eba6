import type { Position } from '../map/ground.ts';
import { drawLegs, makeWalk } from './madeWalk.ts';

const start: Position = [120.21, 30.25];
const straight = drawLegs(start, [[70, 3000]]);
/** Around blocks of houses, and back on the other side of the street. */
const bends = drawLegs(
  start,
  Array.from({ length: 60 }, (_, leg) => [
    [0, 90, 0, 270, 180, 90][leg % 6] ?? 0,
    30 + (leg % 4) * 15,
  ]),
);
const road = drawLegs(start, [
  [80, 4000],
  [170, 900],
  [80, 6000],
]);

const walking = 1.3;

/** Walks with a known length, for tests of everything that handles recorded positions. */
export const testWalks = {
  straight: makeWalk({ line: straight, speed: walking }),
  bends: makeWalk({ line: bends, speed: walking }),
  drift: makeWalk({ line: bends, speed: walking, drift: 3, seed: 'drift' }),
  /** An hour on a bench half-way. */
  bench: makeWalk({ line: straight, speed: walking, rests: [[1500, 3600]], drift: 3 }),
  tunnel: makeWalk({ line: straight, speed: walking, tunnels: [[1000, 1600]] }),
  run: makeWalk({ line: bends, speed: 3, drift: 3, seed: 'run' }),
  ride: makeWalk({ line: road, speed: 6 }),
  /** A ride with the phone in a pocket, between high houses. */
  pocket: makeWalk({ line: road, speed: 6, drift: 12, accuracy: 25, seed: 'pocket' }),
  /** Three walks between high houses, where the GPS errors jump. */
  street: makeWalk({ line: bends, speed: walking, jitter: 10, seed: 'street' }),
  stroll: makeWalk({ line: straight, speed: 0.8, jitter: 5, jitterSeconds: 5, seed: 'stroll' }),
  jog: makeWalk({ line: bends, speed: 3, jitter: 15, jitterSeconds: 20, seed: 'jog' }),
  /** An hour at a table in such a street. */
  lunch: makeWalk({
    line: straight,
    speed: walking,
    rests: [[1500, 3600]],
    jitter: 10,
    seed: 'lunch',
  }),
  /** An hour at a table in a narrow street. */
  town: makeWalk({
    line: drawLegs(start, [[70, 20]]),
    speed: walking,
    rests: [[10, 3600]],
    drift: 15,
    accuracy: 18,
    seed: 'town',
  }),
};
