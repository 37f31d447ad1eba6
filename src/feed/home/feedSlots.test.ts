import { expect, it } from 'vitest';
import { slotAbove } from './feedSlots';

it.each([
  [0, -1, true, 'curatedPost'],
  [1, -1, true, 'joinedClubs'],
  [1, 347, true, 'joinedClubs'],
  [1, 101, true, 'curatedPost'],
  [1, -1, false, 'curatedPost'],
  [2, -1, true, 'curatedPost'],
])('above card %i of tag %i (home: %s) stands %s', (index, tagId, isHomeCity, slot) => {
  expect(slotAbove(index, { tagId, isHomeCity })).toBe(slot);
});
