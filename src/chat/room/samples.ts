/*
 * Provides sample people, messages and an in-memory chat that stands in for the chat client.
 * `registerSampleChat` puts the chat behind the service locator, so pages reach it through the
 * usual service. The list in `messages` is shared state: sending and `tell` replace it, and paging
 * reads from it, newest first.
 */
import type { ChatClient, ChatListener } from '#/platform/chat/chatClient';
import type { ChatGroup, ChatMessage, ChatResult } from '#/platform/chat/chatTypes';
import { ImService } from '#/services/imService';
import { registerService } from '#/services/locator';
import { ValueNotifier } from '#/services/notifier';
import { isSameMessage } from './placeMessage';

export const me = { userId: 'tim_me', nickname: '陈屿', faceUrl: '' };
export const friend = { userId: 'tim_friend', nickname: '林小满', faceUrl: '' };

/** Builds a message like one from the service. */
export function buildMessage(fields: Partial<ChatMessage>): ChatMessage {
  // `fields` is spread last and overrides every default. A message given only an `id` gets the
  // same `msgID`, so one that isn't accepted yet must pass an empty `msgID` itself.
  return {
    id: 'message',
    msgID: fields.id ?? 'message',
    conversationId: 'c2c_tim_friend',
    sender: friend,
    time: Date.UTC(2026, 4, 1, 12),
    order: 1,
    status: 'delivered',
    content: { kind: 'txt', text: '明天几点集合？' },
    ...fields,
  };
}

const pageSize = 20;

/** A conversation in memory, for the gallery and for tests. Newest message first. */
export class SampleChat {
  readonly listeners = new Set<ChatListener>();
  readonly notes = new Map<string, string>();
  /** Returned instead of the next page. */
  failure: ChatResult | undefined;
  reads = 0;
  private sends = 0;

  constructor(
    public messages: ChatMessage[],
    private readonly group?: ChatGroup,
  ) {}

  /**
   * Acts as an incoming event. An older copy of the message is dropped and the new one goes to the
   * front, whatever its `order`. The list changes before the listeners are called, so one that
   * reads a page at once finds the message.
   */
  tell(message: ChatMessage): void {
    this.messages = [message, ...this.messages.filter((other) => !isSameMessage(other, message))];
    for (const { messagesReceived } of this.listeners) messagesReceived?.([message]);
  }

  readonly client: Partial<ChatClient> = {
    userId: me.userId,
    addListener: (listener) => {
      this.listeners.add(listener);
      return () => this.listeners.delete(listener);
    },
    getConversation: async () => succeed(undefined),
    getGroup: async () => succeed(this.group),
    markConversationRead: async () => {
      this.reads++;
      return succeed(undefined);
    },
    listMessages: async (_, beforeMsgID) => {
      const { failure } = this;
      // A failure is used up by one read, so a retry gets the page.
      this.failure = undefined;
      if (failure) return { ...failure, data: undefined };
      // Messages that aren't accepted have no `msgID`.
      const last = this.messages.findIndex(({ msgID }) => msgID && msgID === beforeMsgID);
      // Without a match `last` is -1 and the page starts at 0. With 45 messages and the ID of the
      // 20th, `last` is 19, the page covers indexes 20 to 39, and `hasMore` is 40 < 45.
      const start = last + 1;
      const messages = this.messages.slice(start, start + pageSize);
      return succeed({ messages, hasMore: start + pageSize < this.messages.length });
    },
    sendMessages: async (conversationId, contents) => {
      const sent = contents.map((content) =>
        buildMessage({
          id: `own ${++this.sends}`,
          msgID: '',
          order: 0,
          conversationId,
          sender: me,
          time: Date.now(),
          status: 'sending',
          content: { kind: 'txt', text: content.kind === 'txt' ? content.text : content.kind },
        }),
      );
      // `contents` is in the order of writing and the list is newest first, hence the reversal.
      // The caller gets the written order back, and no listener is told.
      this.messages = [...sent.toReversed(), ...this.messages];
      return succeed(sent);
    },
    resendMessage: async (id) =>
      succeed(this.messages.find((message) => message.id === id) as ChatMessage),
    getLocalCustomData: async (msgID) => this.notes.get(msgID) ?? '',
    setLocalCustomData: async (msgID, text) => void this.notes.set(msgID, text),
  };
}

export function registerSampleChat(readChat: () => SampleChat): void {
  registerService(ImService, {
    // `readChat` runs at each opening, so a caller can swap the chat without registering again.
    openChat: async () => readChat().client as ChatClient,
    totalUnreadCount: new ValueNotifier(0),
    isConnected: new ValueNotifier(true),
  });
}

const succeed = <Data>(data: Data) => ({ code: 0, description: '', data });
