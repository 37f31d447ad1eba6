/*
 * Adds keywords of one letter each and expects a repeated one to move to the front. A second model
 * must then read back ten of the eleven letters, without b, the one used longest ago.
 */
import 'fake-indexeddb/auto';
import { expect, it } from 'vitest';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { ClubPostSearchModel } from './ClubPostSearchModel';

it('remembers the last ten keywords, each once, the latest first', async () => {
  await userKeyValueCache.openKeyValueBox('user 1');
  const model = new ClubPostSearchModel('330100');
  for (const keyword of 'aba') await model.addSearchHistory(keyword);
  expect(model.history).toEqual(['a', 'b']);

  for (const keyword of 'cdefghijk') await model.addSearchHistory(keyword);
  const nextModel = new ClubPostSearchModel('330100');
  await nextModel.onStart();
  expect(nextModel.history).toEqual([...'kjihgfedca']);
});
