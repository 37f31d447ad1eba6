/*
 * Serves conversations, messages and facts about them to the chat, reading the store first and
 * asking the service for the rest. The paged lists loop: they read the cache, wait once for the
 * first connection attempt, store what the service answers and read the cache again, so a page
 * normally comes from the store. Messages that are still being sent or were refused live in a
 * separate list and are merged in when a result is described. Without a connection, the methods
 * that have something stored tend to return that rather than an error.
 */
import type { ChatService } from './ChatService';
import type { ConversationPage, MessagePage } from './chatClient';
import { chatCode, kindOfChatCode } from './chatCodes';
import type { ChatQuestions, WireConversation, WireMessage } from './chatProtocol';
import type { ChatConversation, ChatMessage, ChatResult, ChatSender, ChatUser } from './chatTypes';
import type { LocalMedia } from './LocalMedia';
import { readContent } from './readContent';
import type { ConversationPlace } from './store/ChatDatabase';
import type { ChatStore } from './store/ChatStore';
import { isWaiting, type PendingMessage } from './store/PendingMessages';

const conversationsPerPage = 100;
const messagesPerPage = 20;

const nobody: ChatSender = { userId: '', nickname: '', faceUrl: '' };

/**
 * The questions whose last answers learn stores as a fallback.
 */
type Facts = 'getConversation' | 'getGroup' | 'listGroupMembers';

interface ServiceConnection {
  isConnected(): boolean;
  /**
   * Settles after the first attempt to connect, successful or not. Before that, a result must not be cached: no
   * events keep it up to date yet.
   */
  readonly firstTry: Promise<true>;
}

export const succeed = <Data>(data?: Data): ChatResult<Data> => ({
  code: chatCode.success,
  description: '',
  data,
});

/** Answers from the cache and asks the service only for what is missing there. */
export class ChatReader {
  constructor(
    private readonly userId: string,
    private readonly store: ChatStore,
    private readonly service: ChatService,
    private readonly media: LocalMedia,
    private readonly connection: ServiceConnection,
  ) {}

  async listConversations(nextSeq: string): Promise<ChatResult<ConversationPage>> {
    // The position is '0' for the start or the JSON text that an earlier page returned; other text
    // can make the parsing throw.
    const after = nextSeq === '0' ? undefined : (JSON.parse(nextSeq) as ConversationPlace);
    for (let hasTried = false; ; ) {
      const kept = await this.store.conversations.list(after, conversationsPerPage);
      const { conversations, last, listed, forgottenCount } = kept;
      // A full page is never called finished. With exactly 100 conversations, the first page has
      // finished false, and the next one is empty and finished.
      const isFull = conversations.length === conversationsPerPage;
      const finished = !isFull && listed?.isFinished === true;
      const describe = async () =>
        succeed({
          conversations: await Promise.all(
            conversations.map((one) => this.describeConversation(one)),
          ),
          nextSeq: last ? JSON.stringify(last) : nextSeq,
          finished,
        });
      if (isFull || finished) return describe();
      if (!hasTried) {
        // firstTry resolves with true even if the attempt failed, so this wait happens once per
        // call. The cache is then read again, as it may have changed during the wait.
        hasTried = await this.connection.firstTry;
        continue;
      }
      const answer = await this.service.ask('listConversations', {
        nextSeq: listed?.nextSeq ?? '0',
        count: conversationsPerPage,
      });
      // If the service fails, a partly filled page is still shown with finished false, so the
      // caller can continue from its last place. The error is passed on when there is nothing to
      // show.
      if (!answer.data) return last ? describe() : { ...answer, data: undefined };
      const { nextSeq: next, finished: isFinished } = answer.data;
      const place = { nextSeq: next, isFinished };
      // forgottenCount was read before the request. Reading it only now would hide a change made
      // while the answer was on its way.
      await this.store.conversations.keep(answer.data.conversations, place, forgottenCount);
    }
  }

  async getConversation(id: string): Promise<ChatResult<ChatConversation>> {
    const kept = await this.store.conversations.find(id);
    if (kept) return succeed(await this.describeConversation(kept));
    const answer = await this.learn('getConversation', { id });
    return { ...answer, data: answer.data && (await this.describeConversation(answer.data)) };
  }

  async getTotalUnreadCount(): Promise<ChatResult<number>> {
    const { totalUnreadCount } = await this.store.database.readAccount();
    // Compared with undefined because a stored count of 0 is a valid answer.
    if (totalUnreadCount !== undefined) return succeed(totalUnreadCount);
    await this.connection.firstTry;
    // Read again after the wait, so that the count belongs to the moment just before the request.
    const { forgottenCount } = await this.store.database.readAccount();
    const answer = await this.service.ask('getTotalUnreadCount', {});
    if (answer.data === undefined) return answer;
    return succeed(
      await this.store.conversations.keepTotalUnreadCount(answer.data, forgottenCount),
    );
  }

  async describeConversation(conversation: WireConversation): Promise<ChatConversation> {
    const { id, lastMessage } = conversation;
    // An own message that is still pending takes the place of the last delivered one in the
    // preview. Order 0 stands for a conversation without messages.
    const pending = await this.store.pendingMessages.findLast(id, lastMessage?.order ?? 0);
    if (pending) return { ...conversation, lastMessage: this.describePending(pending) };
    return { ...conversation, lastMessage: lastMessage && this.describeMessage(lastMessage) };
  }

  async listMessages(
    conversationId: string,
    beforeMsgID: string,
    needsHistory = false,
  ): Promise<ChatResult<MessagePage>> {
    const before = beforeMsgID ? await this.findWireMessage(beforeMsgID) : undefined;
    if (before && !before.data) return { ...before, data: undefined };
    // Without a message to start from, infinity puts no upper limit on the order, which gives the
    // newest page.
    const beforeOrder = before?.data?.order ?? Number.POSITIVE_INFINITY;
    // Read these first: a message that is accepted meanwhile is then in both lists, not in neither.
    const pendingMessages = await this.store.pendingMessages.list(conversationId, beforeOrder);
    // Just the newest page can be shown from pending messages alone, and not when the caller needs
    // the history.
    const hasOthers = !before && !needsHistory && pendingMessages.length > 0;
    const page = await this.takePage(conversationId, beforeOrder, hasOthers);
    if (!page.data && !hasOthers) return { ...page, data: undefined };
    const { messages = [], hasMore = true } = page.data ?? {};
    // Messages run from new to old, so the last one marks the page's lower edge. If it has order
    // 21 and more follow, a pending message at place 20 is left for the next page. On the final
    // page the edge is 0.
    const fromOrder = hasMore ? (messages.at(-1)?.order ?? 0) : 0;
    // A message accepted between the two reads is in both lists; the delivered one wins.
    const arrivedIds = new Set(messages.map(({ id }) => id));
    const shown = [
      ...pendingMessages
        .filter(({ id, place }) => place >= fromOrder && !arrivedIds.has(id))
        .map((pending) => ({ place: pending.place, message: this.describePending(pending) })),
      ...messages.map((one) => ({ place: one.order, message: this.describeMessage(one) })),
    ];
    // `sort` is stable: with equal places, a refused message stays on the newer side.
    shown.sort((one, other) => (one.place === other.place ? 0 : one.place < other.place ? 1 : -1));
    return succeed({ messages: shown.map(({ message }) => message), hasMore });
  }

  /**
   * A page of messages from the cache. Loads older ones from the service when the cache ends. If there is something else
   * to show, it doesn't wait for a connection.
   */
  private async takePage(
    conversationId: string,
    beforeOrder: number,
    hasOthers: boolean,
  ): Promise<ChatResult<{ messages: WireMessage[]; hasMore: boolean }>> {
    for (let hasTried = false; ; ) {
      // One more than a page is read: a 21st message proves that there are more, and it is cut off
      // before the page is returned.
      const kept = await this.store.messages.list(conversationId, beforeOrder, messagesPerPage + 1);
      const describe = (messages: WireMessage[], isWhole: boolean) =>
        succeed({
          messages: messages.slice(0, messagesPerPage),
          hasMore: !isWhole || messages.length > messagesPerPage,
        });
      const isFull = kept.messages.length > messagesPerPage;
      const canShow = hasOthers || kept.messages.length > 0;
      // Offline, a short page is better than waiting; hasMore stays true unless the cache holds
      // the whole conversation.
      const isInTunnel = canShow && !this.connection.isConnected();
      if (kept.isWhole || isFull || isInTunnel) return describe(kept.messages, kept.isWhole);
      if (!hasTried) {
        hasTried = await this.connection.firstTry;
        continue;
      }
      // The cache may have been cleared under the pages on the screen. Don't cache a page with a gap behind it.
      const joinsOn = beforeOrder === Number.POSITIVE_INFINITY || beforeOrder >= kept.oldestOrder;
      // If the cache reaches down to order 80, a page before 90 continues it and asks for messages
      // before 80. A page before 50 would leave a gap, so it asks before 50 and goes to the caller
      // uncached.
      const end = joinsOn ? kept.oldestOrder : beforeOrder;
      const count = messagesPerPage * 2;
      const answer = await this.service.ask('listMessages', {
        conversationId,
        beforeOrder: Number.isFinite(end) ? end : 0,
        count,
      });
      if (!answer.data) {
        // Fewer messages than a page are returned with hasMore true, so that scrolling can try
        // again.
        return kept.messages.length > 0
          ? describe(kept.messages, false)
          : { ...answer, data: undefined };
      }
      const messages = answer.data;
      // Fewer than the 40 requested means that nothing older exists. Exactly 40 leaves this open
      // and costs one more request at the end.
      const isWhole = messages.length < count;
      if (!joinsOn) return describe(messages, isWhole);
      const { forgottenCount } = kept;
      await this.store.messages.keep(conversationId, end, { messages, isWhole, forgottenCount });
    }
  }

  async findMessage(msgID: string): Promise<ChatResult<ChatMessage>> {
    const { data, ...answer } = await this.findWireMessage(msgID);
    return { ...answer, data: data && this.describeMessage(data) };
  }

  private async findWireMessage(msgID: string): Promise<ChatResult<WireMessage | undefined>> {
    const kept = await this.store.messages.find(msgID);
    if (kept) return succeed(kept);
    await this.connection.firstTry;
    // The answer isn't stored here, so it can't make the cached history look continuous where it
    // isn't.
    return this.service.ask('findMessage', { msgID });
  }

  describeMessage(message: WireMessage): ChatMessage {
    const content = this.media.localize(message.id, readContent(message.content));
    // Untrusted: without a sender, the whole chat couldn't be shown.
    const sender = { ...nobody, ...message.sender };
    return { ...message, sender, status: 'delivered', content };
  }

  describePending(pending: PendingMessage): ChatMessage {
    const { id, conversationId, time, place, files } = pending;
    // The files must be registered under the id before localize is called with that id below.
    this.media.add(id, files);
    const waiting = files.url ? 'uploading' : 'sending';
    return {
      id,
      msgID: '',
      conversationId,
      sender: { ...nobody, userId: this.userId },
      time,
      order: isWaiting(pending) ? 0 : place,
      status: isWaiting(pending) ? waiting : 'failed',
      content: this.media.localize(id, pending.content),
    };
  }

  /** Not cached here: the app has its own cache of people. */
  async getUsersInfo(userIds: readonly string[]): Promise<ChatResult<ChatUser[]>> {
    await this.connection.firstTry;
    return this.service.ask('getUsersInfo', { userIds });
  }

  /** Asks the service. The last answer is the fallback without a network. */
  async learn<Name extends Facts>(
    name: Name,
    request: ChatQuestions[Name]['request'],
  ): Promise<ChatResult<ChatQuestions[Name]['data']>> {
    const key = toFactKey(name, request);
    const known = await this.store.database.readFact<ChatQuestions[Name]['data']>(key);
    // Offline, a known answer is returned at once, without waiting for the first attempt to
    // connect.
    if (known && !this.connection.isConnected()) return succeed(known);
    await this.connection.firstTry;
    const answer = await this.service.ask(name, request);
    if (answer.data) await this.store.database.keepFact(key, answer.data);
    // Only an unreachable service falls back to the old answer. A refusal is passed on, even if an
    // older answer is known.
    return known && kindOfChatCode(answer.code) === 'unreachable' ? succeed(known) : answer;
  }
}

/**
 * The request is part of the key, as in getConversation {"id":"a"}. The order of its properties
 * counts: the same values in another order make a different key.
 */
export const toFactKey = (name: Facts, request: object) => `${name} ${JSON.stringify(request)}`;
