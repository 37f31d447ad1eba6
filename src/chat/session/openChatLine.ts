import type { KeyValueBox } from '#/data/stores/keyValueCache';
import { openChatClient } from '#/platform/chat/openChatClient';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { announceMessages, followAnnouncementTaps, withdrawAnnouncements } from './announcements';
import { ChatLine, type ChatSigns } from './ChatLine';
import { keepLauncherBadge } from './launcherBadge';

/** With all that tells of new messages while the app is out of sight. */
export function openChatLine(box: KeyValueBox, signs: ChatSigns): ChatLine {
  const client = openChatClient(getService(AppShellService).chatHost);
  client.addListener({
    messagesReceived: (messages) => void announceMessages(client, messages),
    conversationsChanged(conversations) {
      for (const { id, unreadCount } of conversations) {
        if (unreadCount === 0) void withdrawAnnouncements(id);
      }
    },
  });
  const line = new ChatLine(client, box, signs);
  followAnnouncementTaps(line.end);
  keepLauncherBadge(line.end);
  line.end.addEventListener('abort', () => void withdrawAnnouncements());
  return line;
}
