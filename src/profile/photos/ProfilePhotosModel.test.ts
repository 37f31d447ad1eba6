/*
 * Runs the photo model against a sandbox backend and checks two cases: a list that was changed
 * elsewhere, and a save whose answer never arrives. Only the picture picker and the user's
 * services are replaced, so reads and writes go through the real client.
 */
import { expect, it, vi } from 'vitest';
import { peltraClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { registerService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { logIn, sendFile } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import { ProfilePhotosModel } from './ProfilePhotosModel';

vi.mock('#/widgets/upload/uploadPickedPictures', () => ({ uploadPickedPictures: vi.fn() }));

const sandbox = provideSandbox();

it('keeps a photo from another phone, and its own change after a lost answer', async () => {
  const { sessionId, profile } = await logIn(sandbox.url, '13911112222');
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken(sessionId);
  registerService(AppSession, { token: sessionId } as AppSession);
  registerService(UserProfileStore, {
    getCurrentUserProfile: () => profile,
    setCurrentUserProfile: async () => {},
  } as unknown as UserProfileStore);
  const upload = (name: string) => sendFile(peltraClient(), name, 'image/png');
  const [face, hill, lake] = [await upload('face'), await upload('hill'), await upload('lake')];
  const listStored = async () =>
    (await peltraClient().callGetProfileV2()).imgList.map(({ id }) => id);

  // Starts empty on purpose, so that the photos in the results must come from the backend.
  const model = new ProfilePhotosModel([]);
  const add = async (objectId: string) => {
    vi.mocked(uploadPickedPictures).mockResolvedValue([{ objectId }] as never);
    await model.addPhoto();
    return model.images.map(({ id }) => id);
  };
  // Plays the other phone: the write bypasses the model, which still holds an empty list.
  await peltraClient().callUpdateProfileImages({ imgIds: [face] });
  // The model reads [face] before it appends. From its own empty list it would have stored [hill]
  // alone.
  expect(await add(hill)).toEqual([face, hill]);

  // Taken before the spy is set, or the replacement would call itself.
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await fetch(...request);
    // Thrown after the real request has finished, so the backend has the new list while the client
    // sees a failure.
    if (String(request[0]).endsWith('UpdateProfileImages')) throw new TypeError('the line is cut');
    return answer;
  });
  // After the error the model reads the list again, finds the ids it wanted to store and counts
  // the save as a success.
  expect(await add(lake)).toEqual([face, hill, lake]);
  expect(await listStored()).toEqual([face, hill, lake]);
});
