/*
 * Runs `MyPetsViewModel` against the sandbox server with a logged-in user who has more than one
 * page of pets. The first import puts IndexedDB into the globals before the modules after it are
 * evaluated.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { logIn } from '../../../../sandbox/testClient';
import { provideSandbox } from '../../../../sandbox/testSandbox';
import { MyPetsViewModel } from './PetHomeViewModel';

// Keeps picture requests and their pauses out of the test.
vi.mock('./prefetchPictures', () => ({ prefetchPictures() {} }));

const collector = '13800000005';
const sandbox = provideSandbox(beforeEach, afterEach);

it('lists each pet once, and keeps the number of pets in a refresh', async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken((await logIn(sandbox.url, collector)).sessionId);
  const model = new MyPetsViewModel();
  const listIds = () => model.viewState.data?.items.map(({ petId }) => petId) ?? [];

  await model.refresh();
  expect(listIds()).toHaveLength(20);
  // Two calls at once may add just one page of new pets: 20 + 20 = 40.
  await Promise.all([model.loadNextPage(), model.loadNextPage()]);
  const ids = listIds();
  expect(new Set(ids).size).toBe(40);

  // All 40 pets must come back in the same order, not just the first 20.
  await model.refresh();
  expect(listIds()).toEqual(ids);
  while (model.hasMore) await model.loadNextPage();
  expect(new Set(listIds()).size).toBe(listIds().length);
  model.dispose();
});
