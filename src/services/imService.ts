import type { ChatClient } from '#/platform/chat/chatClient';
import { serviceKey } from './locator';
import type { ValueReader } from './notifier';

/** The signed-in user's connection to the chat service, open from login to logout. */
export interface ImService {
  /**
   * Resolves when the cached chats can be read, with or without a network. Rejects when the first log-in on this phone
   * has no network; call it again to retry.
   */
  openChat(): Promise<ChatClient>;
  /** Unread messages of all conversations; 0 until the number is known. */
  readonly totalUnreadCount: ValueReader<number>;
  /** Whether the phone is connected to the chat service. */
  readonly isConnected: ValueReader<boolean>;
}

export const ImService = serviceKey<ImService>('ImService');
