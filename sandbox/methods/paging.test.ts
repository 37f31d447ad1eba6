/*
 * Checks how paging behaves when the list changes between two requests. `turn` asks for pages of
 * two items and joins their ids, so each expectation reads as a short string. The sorted order is
 * b, c, a, d: b and c share rank 1, and their ids decide.
 */
import { expect, it } from 'vitest';
import { pageOf } from './paging.ts';

interface Item {
  id: string;
  rank: number;
}

const items: Item[] = [
  { id: 'd', rank: 3 },
  { id: 'b', rank: 1 },
  { id: 'c', rank: 1 },
  { id: 'a', rank: 2 },
];

/**
 * The rank alone is the sort key here; `pageOf` adds the id to it as the tie-breaker.
 */
const turn = (list: Item[], cursor = '') => {
  const { page, nextCursor } = pageOf(list, { cursor, limit: 2 }, ({ rank }) => [rank]);
  return { ids: page.map(({ id }) => id).join(''), nextCursor };
};

it.each<[string, (list: Item[]) => Item[], string]>([
  ['nothing has changed', (list) => list, 'ad'],
  ['the last shown item is gone', (list) => list.filter(({ id }) => id !== 'c'), 'ad'],
  ['all shown items are gone', (list) => list.filter(({ rank }) => rank > 1), 'ad'],
  ['a new item comes before the cursor', (list) => [...list, { id: 'n', rank: 0 }], 'ad'],
  ['a new item comes after the cursor', (list) => [...list, { id: 'n', rank: 1 }], 'na'],
  ['no item is left', () => [], ''],
])('goes on in the right place when %s', (_, change, expected) => {
  const first = turn(items);
  expect(first.ids).toBe('bc');
  expect(turn(change(items), first.nextCursor).ids).toBe(expected);
});

it('has no cursor after the last page, and refuses an invalid one', () => {
  expect(turn(items, turn(items).nextCursor).nextCursor).toBe('');
  // `20` is valid JSON but not an array, so it gets past the parse and is refused by the array
  // check.
  expect(() => turn(items, '20')).toThrow();
});
