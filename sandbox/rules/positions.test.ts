/*
 * Checks when strangers in a workout can see each other. Each case starts from two people at the
 * same lake, both in a workout and both visible, then changes at most one fact and compares the
 * ids that the viewer gets. All state is in memory and new for each case.
 */
import { expect, test } from 'vitest';
import type { Position } from '../map/ground.ts';
import { Collection } from '../records.ts';
import { type Block, newBlock } from '../world/follows.ts';
import { hours } from '../world/time.ts';
import { Positions } from './positions.ts';

const now = Date.UTC(2026, 4, 1);
const lake: Position = [120.14, 30.25];

interface Case {
  /** About the viewer. */
  isIdle?: boolean;
  isHidden?: boolean;
  /** About the other person. */
  isOtherIdle?: boolean;
  isOtherHidden?: boolean;
  /** Degrees to the north. */
  distance?: number;
  /**
   * Milliseconds since the other person's last position.
   */
  silence?: number;
  block?: Block;
}

test.each<[string, Case, boolean]>([
  ['both are in a workout', {}, true],
  ['the viewer is in no workout', { isIdle: true }, false],
  ['the other person is in no workout', { isOtherIdle: true }, false],
  ['the viewer hides', { isHidden: true }, false],
  ['the other person hides', { isOtherHidden: true }, false],
  ['they are four kilometres apart', { distance: 0.036 }, true],
  ['they are six kilometres apart', { distance: 0.054 }, false],
  ['the other position is 12 minutes old', { silence: hours(0.2) }, true],
  ['the other position is 18 minutes old', { silence: hours(0.3) }, false],
  ['the viewer has blocked the other person', { block: newBlock('me', 'other', now) }, false],
  ['the other person has blocked the viewer', { block: newBlock('other', 'me', now) }, false],
])('strangers when %s', (_, facts, isSeen) => {
  const blocks = new Collection<Block>(facts.block ? [facts.block] : [], () => {});
  const positions = new Positions({ blocks });
  const place = (id: string, north = 0, silence = 0) => {
    // A degree of latitude is about 111 km, so 0.036 to the north is about 4 km, within the limit
    // of 5 km, and 0.054 is about 6 km, beyond it.
    const at: Position = [lake[0], lake[1] + north];
    positions.place(id, { at, time: now - silence, elevationMeter: 0, speed: 0 });
  };
  place('me');
  place('other', facts.distance, facts.silence);
  if (!facts.isIdle) positions.beginWorkout('me', 'mine');
  if (!facts.isOtherIdle) positions.beginWorkout('other', 'theirs');
  // Hiding removes only the position. The workout goes on, so these cases show that a workout
  // alone isn't enough.
  if (facts.isHidden) positions.forget('me');
  if (facts.isOtherHidden) positions.forget('other');
  expect(positions.listPeopleNear('me', now).map(({ personId }) => personId)).toEqual(
    isSeen ? ['other'] : [],
  );
});
