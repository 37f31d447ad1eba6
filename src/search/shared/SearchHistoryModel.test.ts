/*
 * Runs the history against an IndexedDB in memory. New models stand for later visits to the page,
 * and a second box for another user.
 */
import 'fake-indexeddb/auto';
import { expect, it } from 'vitest';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { SearchHistoryModel } from './SearchHistoryModel';

const newHistory = () => new SearchHistoryModel('searched', 10);

it('remembers the last keywords, each once, the latest first', async () => {
  await userKeyValueCache.openKeyValueBox('user 1');
  const history = newHistory();
  for (const keyword of 'aba') await history.add(keyword);
  expect(history.keywords).toEqual(['a', 'b']);

  // These nine join a and b, which makes eleven. The size of ten cuts off b, the oldest.
  for (const keyword of 'cdefghijk') await history.add(keyword);
  const nextHistory = newHistory();
  await nextHistory.onStart();
  expect(nextHistory.keywords).toEqual([...'kjihgfedca']);

  // From here on, the cache reads the box of another user, where nothing is stored under the key.
  await userKeyValueCache.openKeyValueBox('user 2');
  const anothersHistory = newHistory();
  await anothersHistory.onStart();
  expect(anothersHistory.keywords).toEqual([]);
});
