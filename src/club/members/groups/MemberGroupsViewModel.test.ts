/*
 * Checks against a sandbox server that a group is created just once when the server does the work
 * but its answer gets lost. The text input is replaced by a loop that retries, and fetch by a
 * version that drops the answers of the create call.
 */
import { expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { countChanges, listChangesSince } from '#/services/changes';
import { logIn } from '../../../../sandbox/testClient';
import { provideSandbox } from '../../../../sandbox/testSandbox';
import { MemberGroupsViewModel } from './MemberGroupsViewModel';

const sandbox = provideSandbox();
const clubId = 'c101';

/** Saves the same name again until it succeeds. */
vi.mock('#/widgets/sheet/textInputSheet', () => ({
  showTextInputSheet: async (_: string, { save }: { save: (text: string) => Promise<boolean> }) => {
    // Stops at the first save that reports success, with three tries at most, like a user who
    // presses the button again.
    for (let tries = 0; tries < 3; tries++) if (await save('摄影组')) return;
  },
}));

it('creates only one group when the user retries after a lost answer', async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken((await logIn(sandbox.url, '13800000001')).sessionId);
  const groups = new MemberGroupsViewModel(clubId);
  await groups.reloadViewState();
  const before = groups.viewState.data?.total ?? 0;

  // Taken before the spy is installed; otherwise the mock would call itself without end.
  const { fetch } = globalThis;
  const network = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await fetch(...request);
    // Thrown after the real request has finished, so the group already exists on the server. This
    // hits each create call, so a save can't succeed through the create answer itself.
    if (String(request[0]).endsWith('CreateClubMemberGroup'))
      throw new TypeError('the line is cut');
    return answer;
  });
  // Marks the starting point, so that changes from before the creation aren't counted.
  const count = countChanges();
  const created = await groups.createGroup();
  network.mockRestore();

  expect(created?.name).toBe('摄影组');
  expect(groups.viewState.data?.total).toBe(before + 1);
  // Exactly one entry: the retries must not announce the change a second time.
  expect(listChangesSince(count, 'club')).toEqual([clubId]);
  // The total above comes from the model as createGroup left it. Loading again asks the server,
  // which would reveal a duplicate as before + 2.
  await groups.refresh();
  expect(groups.viewState.data?.total).toBe(before + 1);
});
