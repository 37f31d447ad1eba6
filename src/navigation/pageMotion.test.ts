/*
 * Plays short histories of page stacks through the transition logic and compares what is drawn
 * with a one-line picture. `newPages` turns names into page objects, and `continueMotion` gets the
 * stacks in turn, together with the pages drawn so far. Every case then ends all its motions,
 * which must leave exactly the last stack.
 */
import { expect, it } from 'vitest';
import type { Page } from './navigator';
import { continueMotion, type DrawnPage, endMotion, findLowestVisible } from './pageMotion';
import type { PageMotion } from './routeDef';

const motions: Record<string, PageMotion> = { sheet: 'sheet', splash: 'none' };

/** "main a sheet" is a stack of three pages. */
const newPages = (names: string): Page[] =>
  names.split(' ').map((name) => {
    // `sheet1` and `sheet2` share the motion of `sheet` but keep different ids, so one can replace
    // the other.
    const motion = motions[name[0] === 's' ? name.replace(/\d/, '') : name];
    // `isTranslucent` only looks for the key, so an opaque page must not have `translucent` at
    // all, not even as false.
    const isTranslucent = motion ? { translucent: true as const, motion } : {};
    const route = { prefix: '' as const, name, page: async () => ({ default: () => null }) };
    // The same name gives the same id in every stack, which is how `continueMotion` recognises a
    // page that stays.
    const id = [...name].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 0);
    const state = { location: name, query: new URLSearchParams(), extra: undefined };
    return { id, route: { ...route, ...isTranslucent }, state, args: undefined };
  });

/** For example "main | a:leaving". The bar stands before the lowest visible page. */
function describe(drawn: readonly DrawnPage[]): string {
  const names = drawn.map(({ page, motion }) => page.route?.name + (motion ? `:${motion}` : ''));
  names.splice(findLowestVisible(drawn), 0, '|');
  return names.join(' ');
}

// In "closes several at once", `c` hides `a` and `b`, so these two vanish without motion and only
// `c` leaves.
it.each([
  ['starts without motion', ['main a'], 'main | a'],
  ['opens a page', ['main', 'main a'], '| main a:entering'],
  [
    'opens two, one after the other',
    ['main', 'main a', 'main a b'],
    '| main a:entering b:entering',
  ],
  ['closes a page', ['main a', 'main'], '| main a:leaving'],
  ['closes several at once', ['main a b c', 'main'], '| main c:leaving'],
  [
    'closes a page with the sheet on it',
    ['main a sheet', 'main'],
    '| main a:leaving sheet:leaving',
  ],
  ['goes back twice quickly', ['main a b', 'main a', 'main'], '| main a:leaving b:leaving'],
  ['reopens a page that is closing', ['main', 'main a', 'main', 'main a'], '| main a:entering'],
  [
    'opens a page while another one closes',
    ['main a', 'main', 'main b'],
    '| main a:leaving b:entering',
  ],
  ['covers the replaced page', ['main a', 'main b'], 'main | a:replaced b:entering'],
  [
    'goes back before the replaced page is covered',
    ['main a', 'main b', 'main'],
    '| main b:leaving',
  ],
  ['changes sheets', ['main sheet1', 'main sheet2'], '| main sheet1:leaving sheet2:entering'],
  ['appears at once after the launch screen', ['splash', 'main'], '| main'],
])('%s', (_, stacks, expected) => {
  const drawn = stacks.reduce<readonly DrawnPage[]>(
    (current, names) => continueMotion(current, newPages(names)),
    [],
  );
  expect(describe(drawn)).toBe(expected);

  // Ending a page that is already gone or has no motion changes nothing. A replaced page goes when
  // the one above it has entered.
  const settled = drawn.reduce((current, { page }) => endMotion(current, page.id), drawn);
  expect(settled.map(({ page }) => page.route?.name).join(' ')).toBe(stacks.at(-1));
  expect(settled.every(({ motion }) => motion === undefined)).toBe(true);
});
