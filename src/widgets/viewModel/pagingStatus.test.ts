/*
 * Checks which paging status follows from each mix of load state, items and cursor, one table row
 * per case.
 */
import { expect, it } from 'vitest';
import { type PagedListState, pagingStatusOf } from './pagingStatus';

// Two rows without a cursor differ only in state: `[1]` while loading still has more to come, but
// after success it is complete.
it.each<[PagedListState, string]>([
  [{ state: 'init' }, 'loadingFirstPage'],
  [{ state: 'loading', items: [] }, 'loadingFirstPage'],
  [{ state: 'failed', items: [] }, 'firstPageFailed'],
  [{ state: 'empty' }, 'noItems'],
  [{ state: 'success', items: [] }, 'noItems'],
  [{ state: 'success', items: [1], nextCursor: 'b' }, 'moreToCome'],
  [{ state: 'loading', items: [1] }, 'moreToCome'],
  [{ state: 'success', items: [1], nextCursor: '' }, 'complete'],
  [{ state: 'success', items: [1] }, 'complete'],
  [{ state: 'failed', items: [1], nextCursor: 'b' }, 'laterPageFailed'],
])('%j is %s', (list, status) => {
  expect(pagingStatusOf(list)).toBe(status);
});
