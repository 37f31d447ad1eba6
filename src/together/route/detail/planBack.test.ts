/*
 * Checks the order in which going back undoes the page: marker cards close first, then a chooser
 * returns to its list, and only then the page is left.
 */
import { expect, it } from 'vitest';
import { planBack } from './planBack';

it.each([
  ['a marker of a route chosen from the list', true, true, false, 'closeCards'],
  ['a route chosen from the list', false, true, false, 'showList'],
  ['the list', false, true, true, 'leave'],
  ['a marker of the only route', true, false, false, 'closeCards'],
  ['the only route', false, false, false, 'leave'],
] as const)('goes back from %s', (_, hasCards, isChooser, isListShown, step) => {
  expect(planBack({ hasCards, isChooser, isListShown })).toBe(step);
});
