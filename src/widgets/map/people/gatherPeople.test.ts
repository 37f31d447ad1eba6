/*
 * Places people on one latitude, so that only the width of 64 pixels decides, and compares the
 * groups as joined ids.
 */
import { expect, test } from 'vitest';
import { gatherPeople } from './gatherPeople';

/** Positions on a line to the east. At zoom 16, a metre is half a pixel there. */
const standAt = (...metres: number[]) =>
  metres.map((east, index) => ({
    id: 'abcdef'[index] ?? '',
    position: { latitude: 30, longitude: 120 + east / 96_400 },
  }));
const name = (groups: { id: string }[][]) =>
  groups.map((members) => members.map(({ id }) => id).join(''));

test.each([
  ['nobody', 16, [], []],
  ['people side by side', 16, [0, 140, 280], ['a', 'b', 'c']],
  ['two who would cover each other', 16, [0, 40, 200], ['ab', 'c']],
  ['a row that has no end: only the first one counts', 16, [0, 70, 140, 210], ['ab', 'cd']],
  ['the same row from near', 18, [0, 70, 140, 210], ['a', 'b', 'c', 'd']],
  ['the same row from far', 14, [0, 70, 140, 210], ['abcd']],
])('%s', (_, zoom, metres, groups) => {
  // In the endless row, c is about 68 pixels from a and begins a group, although b is only 34
  // away.
  expect(name(gatherPeople(standAt(...metres), zoom))).toEqual(groups);
});

test('merged people separate only when there is enough space', () => {
  const together = gatherPeople(standAt(0, 70), 16);
  expect(name(together)).toEqual(['ab']);
  // About 68 pixels exceed 64, but b was merged into a before, so its limit is 80.
  expect(name(gatherPeople(standAt(0, 140), 16, together))).toEqual(['ab']);
  const apart = gatherPeople(standAt(0, 180), 16, together);
  expect(name(apart)).toEqual(['a', 'b']);
  // The same distance separates them here, because b had no host in the last groups.
  expect(name(gatherPeople(standAt(0, 140), 16, apart))).toEqual(['a', 'b']);
});
