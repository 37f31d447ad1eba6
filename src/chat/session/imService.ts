import { CodedException } from '#/data/errors';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { chatCode } from '#/platform/chat/chatClient';
import type { ImService } from '#/services/imService';
import { ValueNotifier } from '#/services/notifier';
import type { ChatLine } from './ChatLine';

interface Person {
  box: KeyValueBox;
  line?: Promise<ChatLine> | undefined;
}

let person: Person | undefined;
const totalUnreadCount = new ValueNotifier(0);
const isConnected = new ValueNotifier(false);

/** Every start carries this; what speaks with the service is loaded when somebody asks for a chat. */
export const imService: ImService = {
  totalUnreadCount,
  isConnected,
  async openChat() {
    if (!person) throw new CodedException(String(chatCode.notLoggedIn), '用户没有登录IM');
    return (await takeLine(person)).openChat();
  },
};

/** For every login. */
export function beginChat(): void {
  person = { box: userKeyValueCache.box };
}

/** For the end of a session, while its box is still open. */
export async function endChat(): Promise<void> {
  const leaving = person;
  person = undefined;
  try {
    if (leaving) await (await takeLine(leaving)).close();
  } finally {
    totalUnreadCount.setValue(0);
    isConnected.setValue(false);
  }
}

function takeLine(owner: Person): Promise<ChatLine> {
  owner.line ??= loadLine(owner).catch((error) => {
    owner.line = undefined;
    throw error;
  });
  return owner.line;
}

async function loadLine({ box }: Person): Promise<ChatLine> {
  const { openChatLine } = await import('./openChatLine');
  return openChatLine(box, { totalUnreadCount, isConnected });
}
