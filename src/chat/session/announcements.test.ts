import { expect, it } from 'vitest';
import { openAnnouncedChat } from './announcements';

// Without a service to ask, whatever went on from here would fail.
it.each([undefined, null, 'im', 7, {}, { conversationID: 7 }, { conversationID: '' }])(
  'a tap that says %j opens nothing',
  async (data) => {
    await expect(openAnnouncedChat(data)).resolves.toBeUndefined();
  },
);

it('a tap that names a chat asks for it', async () => {
  await expect(openAnnouncedChat({ conversationID: 'c2c_im-1' })).rejects.toThrow('ImService');
});
