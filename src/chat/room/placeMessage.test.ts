/*
 * Checks where a message lands in a list that is newest first. Each case starts from the same five
 * messages and compares the IDs in their resulting order, so a duplicate or a lost message shows
 * up as well.
 */
import { expect, it } from 'vitest';
import { placeMessage } from './placeMessage';
import { buildMessage } from './samples';

const accepted = (id: string, order: number) =>
  buildMessage({ id, msgID: `s-${id}`, order, status: 'delivered' });
const waiting = (id: string) => buildMessage({ id, msgID: '', order: 0, status: 'sending' });
const refused = (id: string) => buildMessage({ id, msgID: '', order: 0, status: 'failed' });

/**
 * `r` has order 0 and doesn't wait, so the search for a place stops there at the latest: `c` with
 * 7.5 passes `w2`, `w1` and `b` (8) and lands before `r`, not directly before `a` (7).
 */
const shown = [waiting('w2'), waiting('w1'), accepted('b', 8), refused('r'), accepted('a', 7)];

it.each([
  ['a new one stands before what waits', accepted('c', 9), 'w2 w1 c b r a'],
  ['one that was overtaken finds its place', accepted('c', 7.5), 'w2 w1 b c r a'],
  ['what is written is the last', waiting('w3'), 'w3 w2 w1 b r a'],
  ['what was accepted comes before what still waits', accepted('w1', 9), 'w2 w1 b r a'],
  ['accepted out of turn', accepted('w2', 9), 'w1 w2 b r a'],
  ['one that is refused stays', refused('w1'), 'w2 w1 b r a'],
  ['one that goes again is the last', waiting('r'), 'r w2 w1 b a'],
  ['one that is known already comes once', accepted('b', 8), 'w2 w1 b r a'],
  ['one that has arrived no longer waits, whoever says so late', waiting('b'), 'w2 w1 b r a'],
  ['also under another id of the phone', { ...accepted('b', 8), id: 'x' }, 'w2 w1 x r a'],
])('%s', (_, message, expected) => {
  expect(
    placeMessage(shown, message)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(expected);
});
