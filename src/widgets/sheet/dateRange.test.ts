/*
 * Checks the date range functions as a user would go through them: open a draft, turn the wheel,
 * switch between the steps. Every case uses the same fixed `now`, so the results don't depend on
 * the clock.
 */
import { expect, it } from 'vitest';
import { goToBeginStep, goToEndStep, newDateRangeDraft, turnDateRange } from './dateRange';

const now = new Date(2026, 4, 1, 9, 30);
/**
 * Months count from 0, so 4 is May. Day 0 rolls back to 30 April, which serves as the past.
 */
const at = (day: number, hour: number, minute = 0) => new Date(2026, 4, day, hour, minute);

// `toEqual` ignores undefined properties, so the rows without `lengthMs` expect that no length was
// chosen.
it.each([
  ['nothing', {}, { start: now, end: at(1, 17, 30), earliestStart: now }],
  ['a start', { start: at(3, 8) }, { start: at(3, 8), end: at(3, 16), earliestStart: now }],
  ['an end in the past', { end: at(0, 8) }, { start: now, end: at(0, 8), earliestStart: now }],
  [
    'a start in the past',
    { start: at(0, 8), end: at(0, 9) },
    { start: at(0, 8), end: at(0, 9), earliestStart: at(0, 8), lengthMs: 3_600_000 },
  ],
])('opens with %s', (_, given, draft) => {
  expect(newDateRangeDraft(given, now)).toEqual({ step: 'begin', ...draft });
});

it('moves the end when the start passes it', () => {
  const draft = newDateRangeDraft({ start: at(2, 8), end: at(2, 10) }, now);
  expect(turnDateRange(draft, at(2, 9))).toMatchObject({ start: at(2, 9), end: at(2, 10) });
  expect(turnDateRange(draft, at(2, 11))).toMatchObject({ start: at(2, 11), end: at(2, 11) });
});

// The chosen length is 28 hours, from day 2 at 8:00 to day 3 at 12:00. Added to day 4 at 8:00, it
// gives day 5 at 12:00.
it('proposes an end two hours after the start, until another length is chosen', () => {
  const first = goToEndStep(newDateRangeDraft({ start: at(2, 8) }, now));
  expect(first.end).toEqual(at(2, 10));
  const chosen = turnDateRange(first, at(3, 12));
  expect(chosen).toMatchObject({ start: at(2, 8), end: at(3, 12) });
  expect(goToEndStep(turnDateRange(goToBeginStep(chosen), at(4, 8))).end).toEqual(at(5, 12));
});

it('keeps the length when the start moves to another day', () => {
  const evening = newDateRangeDraft({ start: at(2, 19, 30), end: at(2, 21) }, now);
  expect(goToEndStep(turnDateRange(evening, at(6, 19, 30))).end).toEqual(at(6, 21));
});
