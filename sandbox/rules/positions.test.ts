import { expect, test } from 'vitest';
import type { Position } from '../map/ground.ts';
import { Collection } from '../records.ts';
import { type Block, newBlock } from '../world/follows.ts';
import { hours } from '../world/time.ts';
import { Positions } from './positions.ts';

const now = Date.UTC(2026, 4, 1);
const lake: Position = [120.14, 30.25];

interface Case {
  /** About the person who looks at the map. */
  isIdle?: boolean;
  isHidden?: boolean;
  /** About the other person. */
  isOtherIdle?: boolean;
  isOtherHidden?: boolean;
  /** Degrees to the north. */
  distance?: number;
  silence?: number;
  block?: Block;
}

test.each<[string, Case, boolean]>([
  ['both are in a workout', {}, true],
  ['the one who looks is in none', { isIdle: true }, false],
  ['the other one is in none', { isOtherIdle: true }, false],
  ['the one who looks hides', { isHidden: true }, false],
  ['the other one hides', { isOtherHidden: true }, false],
  ['they are four kilometres apart', { distance: 0.036 }, true],
  ['they are six kilometres apart', { distance: 0.054 }, false],
  ['the other one rests', { silence: hours(0.2) }, true],
  ['nothing has been heard of the other one for long', { silence: hours(0.3) }, false],
  ['one has blocked the other', { block: newBlock('me', 'other', now) }, false],
  ['one was blocked by the other', { block: newBlock('other', 'me', now) }, false],
])('strangers when %s', (_, facts, isSeen) => {
  const blocks = new Collection<Block>(facts.block ? [facts.block] : [], () => {});
  const positions = new Positions({ blocks });
  const place = (id: string, north = 0, silence = 0) => {
    const at: Position = [lake[0], lake[1] + north];
    positions.place(id, { at, time: now - silence, elevationMeter: 0, speed: 0 });
  };
  place('me');
  place('other', facts.distance, facts.silence);
  if (!facts.isIdle) positions.beginWorkout('me', 'mine');
  if (!facts.isOtherIdle) positions.beginWorkout('other', 'theirs');
  if (facts.isHidden) positions.forget('me');
  if (facts.isOtherHidden) positions.forget('other');
  expect(positions.listPeopleNear('me', now).map(({ personId }) => personId)).toEqual(
    isSeen ? ['other'] : [],
  );
});
