/*
 * Checks when a message shows its time, with ages in seconds before a fixed `now`. The limit
 * itself still counts as no gap: 540 - 300 = 240 s hides the time, 541 - 300 = 241 s shows it.
 */
import { expect, it } from 'vitest';
import { showsTime } from './messageTimes';

const now = Date.UTC(2026, 4, 1, 12);
const ago = (seconds: number) => ({ time: now - seconds * 1000 });

it.each([
  ['the oldest one', ago(10), {}, true],
  ['240 s after the one before', ago(300), { older: ago(540), newer: ago(5) }, false],
  ['241 s after the one before', ago(300), { older: ago(541), newer: ago(5) }, true],
  ['the newest, 240 s old', ago(240), { older: ago(250) }, false],
  ['the newest, 241 s old', ago(241), { older: ago(250) }, true],
])('shows the time of %s: %o', (_, message, neighbours, expected) => {
  expect(showsTime(message, neighbours, now)).toBe(expected);
});
