import 'fake-indexeddb/auto';
import { afterEach, expect, test } from 'vitest';
import type { ChatClient } from '#/platform/chat/chatClient';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { ImService } from '#/services/imService';
import { clearServices, registerService } from '#/services/locator';
import { forgetChatPeople } from './chatRecordStore';
import { loadImUserProfile } from './imUserProfile';

const unreachable = { code: 9508, description: 'no line' };
const ayu = {
  userId: 'im-ayu',
  nickname: '阿屿',
  faceUrl: '/ayu.webp',
  gender: GenderOfPeltra.GENDER_MALE,
  xattr: '',
};

/** The logged-in user, and whether the chat service can be reached. */
const phone = { userId: 'im-me', isOnline: true };

registerService(ImService, {
  openChat: async () =>
    ({
      userId: phone.userId,
      getUsersInfo: async () =>
        phone.isOnline ? { code: 0, description: '', data: [ayu] } : unreachable,
    }) as unknown as ChatClient,
} as unknown as ImService);
afterEach(clearServices);

test('knows seen people without a network, but only for the user who has seen them', async () => {
  await loadImUserProfile('im-ayu');
  Object.assign(phone, { userId: 'im-other', isOnline: false });
  await expect(loadImUserProfile('im-ayu')).rejects.toThrow();

  phone.userId = 'im-me';
  expect(await loadImUserProfile('im-ayu')).toMatchObject({ nickname: '阿屿', imId: 'im-ayu' });
  await forgetChatPeople('im-me');
  await expect(loadImUserProfile('im-ayu')).rejects.toThrow();
});
