import type { ChatClient } from '#/platform/chat/chatClient';
import { serviceKey } from './locator';
import type { ValueReader } from './notifier';

/** The signed-in person's line to the chat service, kept up from login to logout. */
export interface ImService {
  /**
   * Settles as soon as what the phone knows of the person's chats can be read, with or without a
   * network. Rejected when a first log-in finds none; ask again for another try.
   */
  openChat(): Promise<ChatClient>;
  /** Unread messages of all conversations, 0 until they are known. */
  readonly totalUnreadCount: ValueReader<number>;
  /** Whether messages come and go at this moment. */
  readonly isConnected: ValueReader<boolean>;
}

export const ImService = serviceKey<ImService>('ImService');
