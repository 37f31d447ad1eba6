import { Lock } from '#/data/lock';
import type { ChatClient } from '#/platform/chat/chatClient';
import type { ChatConversation, ChatMessage } from '#/platform/chat/chatTypes';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { buildChatRoomLocation, openChatWithConversationId } from '../routes';
import { digestMessage } from '../shared/messageDigest';
import { nameOfConversation } from '../shared/nameOfConversation';

/** The data of a notification. */
interface AnnouncedChat {
  conversationID: string;
  /** Opened when the app was closed meanwhile. */
  location: string;
}

/** Chromium loses a notification when `getNotifications` runs while one is being shown. */
const turns = new Lock();

/** Shows notifications while the app is in the background, one for each chat. */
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

/** Without an id, of all chats: for a log-out. */
export async function withdrawAnnouncements(conversationId?: string): Promise<void> {
  // On iPhones, only apps on the home screen support notifications.
  if (!('Notification' in window)) return;
  const registration = await findRegistration();
  await turns.run(async () => {
    const announced = await registration?.getNotifications({ tag: conversationId });
    for (const notification of announced ?? []) notification.close();
  });
}

/** On phones, only a service worker can show notifications. It also receives the tap. */
async function findRegistration(): Promise<ServiceWorkerRegistration | undefined> {
  return navigator.serviceWorker?.getRegistration();
}

export function followAnnouncementTaps(signal: AbortSignal): void {
  const open = ({ data }: MessageEvent<unknown>) => {
    openAnnouncedChat(data).catch((error) => console.debug('announced chat not opened:', error));
  };
  navigator.serviceWorker?.addEventListener('message', open, { signal });
}

/** `data` is untrusted. Ignores data that names no chat. */
export async function openAnnouncedChat(data: unknown): Promise<void> {
  const id = (data as Partial<AnnouncedChat> | null | undefined)?.conversationID;
  if (typeof id !== 'string' || !id) return;
  const client = await getService(ImService).openChat();
  const { data: conversation } = await client.getConversation(id);
  await openChatWithConversationId(id, conversation?.showName ?? '');
}
