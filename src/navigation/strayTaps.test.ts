/*
 * Checks when a second tap is ignored because the first one has put another control under the
 * finger. The clock, the frames and the element under the finger are simulated, so each test sets
 * its pauses itself. The last tap is kept in the tested module and outlasts a test, so the tests
 * have to lie far apart in time.
 */
import type { MouseEvent } from 'react';
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { extendTap, isMeantForFirst, isStrayTap, renewTap, type SecondTap } from './strayTaps';

beforeAll(() => void vi.useFakeTimers());
beforeEach(() => {
  drawAfter(0);
  // The last tap of the test before is long ago.
  vi.advanceTimersByTime(5000);
});
afterEach(() => void vi.unstubAllGlobals());

/**
 * `renewTap` dates the tap from a timer set in the next frame, so `ms` is roughly how long the
 * page takes to appear.
 */
function drawAfter(ms: number): void {
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw, ms));
}

const atOnce: SecondTap = {
  pauseMs: 200,
  distancePx: 10,
  count: 1,
  isByMouse: false,
  isSurprise: false,
};

it.each<[string, Partial<SecondTap>, boolean]>([
  ['at once', {}, true],
  ['at once, at another place', { distancePx: 60 }, false],
  ['when people have seen the new control', { pauseMs: 400 }, false],
  ['before people have read a question', { pauseMs: 700, isSurprise: true }, true],
  ['after they have read it', { pauseMs: 900, isSurprise: true }, false],
  ['of a mouse', { isByMouse: true }, false],
  ['of a mouse, as a slow double click', { isByMouse: true, count: 2, pauseMs: 500 }, true],
])('tells whether a second tap %s was meant for the first control', (_, change, isStray) => {
  expect(isMeantForFirst({ ...atOnce, ...change })).toBe(isStray);
});

/** Taps the same place of the screen, where this button is now. Returns true if the tap is ignored. */
function tap(button: object, page = { querySelector: (): unknown => null }): boolean {
  // What is tapped now also stands where the first tap was, so a different button means that the
  // control has changed.
  vi.stubGlobal('document', { elementFromPoint: () => button });
  const nativeEvent = { clientX: 9, clientY: 9, timeStamp: performance.now() };
  const event = { target: button, currentTarget: page, detail: 1, nativeEvent };
  return isStrayTap(event as unknown as MouseEvent);
}

function newButton() {
  // `contains` accepts only this very object, so each call gives a different control. `matches`
  // makes it count as being in front when an action ends.
  const button = {
    contains: (other: unknown) => other === button,
    closest: () => button,
    matches: () => true,
  };
  return button;
}

it.each([
  ['that ended at once', 50, 400, false],
  ['that took time', 1000, 400, true],
  ['that took time, when people have seen the new row', 1000, 900, false],
])(
  'tells whether a tap on the next row is stray after an action %s',
  (_, duration, pause, isStray) => {
    expect(tap(newButton())).toBe(false);
    const end = extendTap();
    vi.advanceTimersByTime(duration);
    end();
    vi.advanceTimersByTime(pause);
    expect(tap(newButton())).toBe(isStray);
  },
);

it('ignores a second tap after the answer for another row has moved the tapped one', () => {
  tap(newButton());
  const endFirst = extendTap();
  vi.advanceTimersByTime(900);
  tap(newButton());
  vi.advanceTimersByTime(900);
  // The last tap is now on the second button, but that one is in front, so the end of the first
  // action renews it. The next tap then comes about 100 ms later instead of 1000, and is stray.
  endFirst();
  vi.advanceTimersByTime(100);
  expect(tap(newButton())).toBe(true);
});

it('gives people time to read a question from the moment when it is drawn', () => {
  const question = { querySelector: () => ({}) };
  tap(newButton());
  vi.advanceTimersByTime(2000);
  drawAfter(1000);
  renewTap();
  vi.advanceTimersByTime(1700);
  // The question was drawn after 1000 of the 1700 ms, so the pause is about 700, below the limit
  // of 800. The ignored tap isn't stored, so 200 ms later the pause is about 900.
  expect(tap(newButton(), question)).toBe(true);
  vi.advanceTimersByTime(200);
  expect(tap(newButton(), question)).toBe(false);
});
