import type { KeyValueBox } from '#/data/stores/keyValueCache';
import { openChatClient } from '#/platform/chat/openChatClient';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { announceMessages, followAnnouncementTaps, withdrawAnnouncements } from './announcements';
import { ChatSession, type ChatSigns } from './ChatSession';
import { keepLauncherBadge } from './launcherBadge';

/** Also starts the notifications and the badge. */
export function openChatSession(box: KeyValueBox, signs: ChatSigns): ChatSession {
  const client = openChatClient(getService(AppShellService).chatHost);
  client.addListener({
    messagesReceived: (messages) => void announceMessages(client, messages),
    conversationsChanged(conversations) {
      for (const { id, unreadCount } of conversations) {
        if (unreadCount === 0) void withdrawAnnouncements(id);
      }
    },
  });
  const session = new ChatSession(client, box, signs);
  followAnnouncementTaps(session.end);
  keepLauncherBadge(session.end);
  session.end.addEventListener('abort', () => void withdrawAnnouncements());
  return session;
}
