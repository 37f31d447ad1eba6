import { expect, it, vi } from 'vitest';
import { openAnnouncedChat, withdrawAnnouncements } from './announcements';

// No service is registered, so any further step would throw.
it.each([undefined, null, 'im', 7, {}, { conversationID: 7 }, { conversationID: '' }])(
  'a notification with the data %j opens nothing',
  async (data) => {
    await expect(openAnnouncedChat(data)).resolves.toBeUndefined();
  },
);

it('a notification with a chat opens it', async () => {
  await expect(openAnnouncedChat({ conversationID: 'c2c_im-1' })).rejects.toThrow('ImService');
});

it('withdraws nothing where the browser knows no notifications', async () => {
  vi.stubGlobal('window', {});
  vi.stubGlobal('navigator', { serviceWorker: { getRegistration: async () => ({}) } });
  await expect(withdrawAnnouncements('c2c_im-1')).resolves.toBeUndefined();
  vi.unstubAllGlobals();
});
