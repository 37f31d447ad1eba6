import 'fake-indexeddb/auto';
import { expect, it, vi } from 'vitest';
import { peltraClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { clearServices, registerService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { logIn, sendFile } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import { ClubFoundingModel } from './ClubFoundingModel';

const sandbox = provideSandbox();

it.each([
  ['', '13800000002', false, false],
  [' and a restart', '15000000001', true, false],
  [' of a request that arrives after a restart', '15000000002', true, true],
])('creates one club after a lost answer%s', async (_, cellphone, isNew, isLate) => {
  const { sessionId, profile } = await logIn(sandbox.url, cellphone);
  const userId = profile?.id ?? '';
  await userKeyValueCache.openKeyValueBox(userId);
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken(sessionId);
  clearServices();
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
    const isFounding = String(request[0]).endsWith('ApplyClub');
    if (isFounding && isLate) await new Promise((resolve) => setTimeout(resolve, 500));
    const answer = await fetch(...request);
    if (isFounding) throw new TypeError('the line is cut');
    return answer;
  });
  let model = new ClubFoundingModel();
  model.change({
    logo: { objectId: await sendFile(peltraClient(), 'logo', 'image/png'), remoteUrl: '' },
    name: '周末慢慢走',
    city: { division: { code: '330100' } } as never,
    cellphone,
    hasAgreed: true,
  });
  const answer = model.submit();
  const isSent = () => network.mock.calls.some(([url]) => String(url).endsWith('ApplyClub'));
  if (isLate) await expect.poll(isSent).toBe(true);
  else await answer;
  expect(model.isFounded).toBe(false);
  network.mockRestore();
  if (isNew) {
    model = new ClubFoundingModel();
    model.onStart();
    await expect.poll(() => model.form.name).toBe('周末慢慢走');
  }
  model.change({ name: '周末快快走' });
  await model.submit();
  expect(model.isFounded).toBe(true);

  const clubs = await listClubs();
  expect(clubs).toHaveLength(before.length + 1);
  expect(clubs.at(-1)?.name).toBe('周末快快走');
  expect(actForNewClub).toHaveBeenCalledWith(
    expect.objectContaining({ clubId: clubs.at(-1)?.clubId }),
  );
});

it('keeps the draft when a city is chosen before the draft is read', async () => {
  await userKeyValueCache.openKeyValueBox('u-draft');
  new ClubFoundingModel().change({ name: '周末慢慢走' });
  for (const city of [{ name: '杭州' }, undefined]) {
    const model = new ClubFoundingModel();
    model.onStart();
    if (city) model.chooseCity(city as never);
    await expect
      .poll(() => model.form)
      .toMatchObject({ name: '周末慢慢走', city: { name: '杭州' } });
  }
});
