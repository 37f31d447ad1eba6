import { Lock } from '#/data/lock';
import type { ChatClient } from '#/platform/chat/chatClient';
import type { ChatConversation, ChatMessage } from '#/platform/chat/chatTypes';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { buildChatRoomLocation, openChatWithConversationId } from '../routes';
import { digestMessage } from '../shared/messageDigest';
import { nameOfConversation } from '../shared/nameOfConversation';

/** What a notification carries, for the tap on it. */
interface AnnouncedChat {
  conversationID: string;
  /** Where the chat is found when the app has been closed meanwhile. */
  location: string;
}

/** Asked for its notifications while it is showing one, Chromium forgets that one and the tap on it. */
const turns = new Lock();

/** Tells of messages while the app is open behind others; the newest of each chat stands. */
export async function announceMessages(
  client: ChatClient,
  messages: readonly ChatMessage[],
): Promise<void> {
  const isWanted = 'Notification' in window && Notification.permission === 'granted';
  if (!isWanted || document.visibilityState === 'visible') return;
  const registration = await findRegistration();
  for (const message of messages) {
    if (message.sender.userId === client.userId) continue;
    const { data: conversation } = await client.getConversation(message.conversationId);
    const options = {
      body: message.content.kind === 'audio' ? '[音频]' : digestMessage(message.content),
      icon: message.sender.faceUrl,
      tag: message.conversationId,
      data: {
        conversationID: message.conversationId,
        location: buildChatRoomLocation({
          convID: message.conversationId,
          convName: conversation?.showName ?? '',
        }),
      } satisfies AnnouncedChat,
    };
    const title = titleOf(message, conversation);
    await turns.run(async () => registration?.showNotification(title, options));
  }
}

function titleOf({ sender }: ChatMessage, conversation: ChatConversation | undefined): string {
  const name = conversation ? nameOfConversation(conversation) : sender.nickname;
  return conversation?.kind === 'groupChat' ? `${sender.nickname}[${name}]` : name;
}

/** Without an id those of all chats: the next person on the phone reads none of them. */
export async function withdrawAnnouncements(conversationId?: string): Promise<void> {
  const registration = await findRegistration();
  await turns.run(async () => {
    const announced = await registration?.getNotifications({ tag: conversationId });
    for (const notification of announced ?? []) notification.close();
  });
}

/** Phones show notifications only through the service worker, which also hears the tap. */
async function findRegistration(): Promise<ServiceWorkerRegistration | undefined> {
  return navigator.serviceWorker?.getRegistration();
}

export function followAnnouncementTaps(signal: AbortSignal): void {
  const open = ({ data }: MessageEvent<unknown>) => {
    openAnnouncedChat(data).catch((error) => console.debug('announced chat not opened:', error));
  };
  navigator.serviceWorker?.addEventListener('message', open, { signal });
}

/** Anybody's message may arrive here: what names no chat does nothing. */
export async function openAnnouncedChat(data: unknown): Promise<void> {
  const id = (data as Partial<AnnouncedChat> | null | undefined)?.conversationID;
  if (typeof id !== 'string' || !id) return;
  const client = await getService(ImService).openChat();
  const { data: conversation } = await client.getConversation(id);
  await openChatWithConversationId(id, conversation?.showName ?? '');
}
