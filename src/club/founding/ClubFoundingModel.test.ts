import { expect, it, vi } from 'vitest';
import { peltraClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { registerService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { logIn, sendFile } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import { ClubFoundingModel } from './ClubFoundingModel';

const sandbox = provideSandbox();

it('founds one club, also for somebody who tries again after a lost answer', async () => {
  const cellphone = '13800000002';
  const { sessionId, profile } = await logIn(sandbox.url, cellphone);
  const userId = profile?.id ?? '';
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken(sessionId);
  const actForNewClub = vi.fn();
  registerService(UserStateService, { actForNewClub } as unknown as UserStateService);
  registerService(UserProfileStore, {
    getCurrentUserProfile: () => ({ id: userId }),
  } as unknown as UserProfileStore);
  const listClubs = async () =>
    (await peltraClient().callListStuffClubs({ stuffId: userId })).stuffClubs;
  const before = await listClubs();

  const { fetch } = globalThis;
  const network = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await fetch(...request);
    if (String(request[0]).endsWith('ApplyClub')) throw new TypeError('the line is cut');
    return answer;
  });
  const model = new ClubFoundingModel();
  model.change({
    logo: { objectId: await sendFile(peltraClient(), 'logo', 'image/png'), remoteUrl: '' },
    name: '周末慢慢走',
    city: { division: { code: '330100' } } as never,
    cellphone,
    hasAgreed: true,
  });
  await model.submit();
  expect(model.isFounded).toBe(false);
  network.mockRestore();
  await model.submit();
  expect(model.isFounded).toBe(true);

  const clubs = await listClubs();
  expect(clubs).toHaveLength(before.length + 1);
  expect(actForNewClub).toHaveBeenCalledWith(clubs.at(-1)?.clubId);
});
