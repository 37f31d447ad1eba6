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

const turn = (list: Item[], cursor = '') => {
  const { page, nextCursor } = pageOf(list, { cursor, limit: 2 }, ({ rank }) => [rank]);
  return { ids: page.map(({ id }) => id).join(''), nextCursor };
};

it.each<[string, (list: Item[]) => Item[], string]>([
  ['nothing happened', (list) => list, 'ad'],
  ['the last one shown is gone', (list) => list.filter(({ id }) => id !== 'c'), 'ad'],
  ['all that was shown is gone', (list) => list.filter(({ rank }) => rank > 1), 'ad'],
  ['somebody new stands before', (list) => [...list, { id: 'n', rank: 0 }], 'ad'],
  ['somebody new comes next', (list) => [...list, { id: 'n', rank: 1 }], 'na'],
  ['nobody is left', () => [], ''],
])('goes on in the right place when %s', (_, change, expected) => {
  const first = turn(items);
  expect(first.ids).toBe('bc');
  expect(turn(change(items), first.nextCursor).ids).toBe(expected);
});

it('ends after the last page, and refuses what is no cursor', () => {
  expect(turn(items, turn(items).nextCursor).nextCursor).toBe('');
  expect(() => turn(items, '20')).toThrow();
});
