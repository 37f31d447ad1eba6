import { CodedException } from '#/data/errors';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { chatCode } from '#/platform/chat/chatClient';
import type { ImService } from '#/services/imService';
import { ValueNotifier } from '#/services/notifier';
import type { ChatSession } from './ChatSession';

interface Person {
  box: KeyValueBox;
  session?: Promise<ChatSession> | undefined;
}

let person: Person | undefined;
const totalUnreadCount = new ValueNotifier(0);
const isConnected = new ValueNotifier(false);

/** Part of the start bundle, so keep it small. The chat client is imported at first use. */
export const imService: ImService = {
  totalUnreadCount,
  isConnected,
  async openChat() {
    if (!person) throw new CodedException(String(chatCode.notLoggedIn), '用户没有登录IM');
    return (await takeSession(person)).openChat();
  },
};

/** Call at each log-in. */
export function beginChat(): void {
  person = { box: userKeyValueCache.box };
}

/** Call at the end of a session, while its key-value box is still open. */
export async function endChat(): Promise<void> {
  const leaving = person;
  person = undefined;
  try {
    if (leaving) await (await takeSession(leaving)).close();
  } finally {
    totalUnreadCount.setValue(0);
    isConnected.setValue(false);
  }
}

function takeSession(owner: Person): Promise<ChatSession> {
  owner.session ??= loadSession(owner).catch((error) => {
    owner.session = undefined;
    throw error;
  });
  return owner.session;
}

async function loadSession({ box }: Person): Promise<ChatSession> {
  const { openChatSession } = await import('./openChatSession');
  return openChatSession(box, { totalUnreadCount, isConnected });
}
