/*
 * Runs the chat session of one user and connects the local store, the HTTP service, the outbox and
 * the event link. `open` reads the account, and `logIn` sets the signature and starts the link,
 * which then calls back here for its hello, the welcome and batches of events. Events are stored
 * first, then the position moves on, and then the listeners hear of them. Own messages are stored
 * as pending and sent by the outbox; whichever comes first, the answer or the event, reports the
 * acceptance. Once `end` has run, the object can't be used for another log-in.
 */
import type { RetryBackoff } from '../RetryBackoff';
import { generateUuid } from '../random/generateUuid';
import { ChatReader, succeed, toFactKey } from './ChatReader';
import { ChatService } from './ChatService';
import type { ChatListener } from './chatClient';
import { chatCode, kindOfChatCode } from './chatCodes';
import type {
  ChatEvent,
  ChatEventFrame,
  ChatHello,
  ChatWelcome,
  WireConversation,
  WireMessage,
} from './chatProtocol';
import type { ChatMessage, ChatResult, OutgoingContent } from './chatTypes';
import { EventLink, type EventLinkOwner } from './EventLink';
import { LocalMedia } from './LocalMedia';
import { Outbox, type OutboxOwner, toPendingContent } from './Outbox';
import { type Account, type ConversationRow, nameChatDatabase } from './store/ChatDatabase';
import { ChatStore } from './store/ChatStore';
import type { PendingMessage } from './store/PendingMessages';

export interface ChatClientOptions {
  appId: number;
  /** Ends in "/". */
  url: string;
  /** For tests: Node has none of its own. */
  webSocket?: typeof WebSocket;
}

export type TellListeners = (call: (listener: ChatListener) => void) => void;

export interface PersonChatOwner {
  tell: TellListeners;
  /** The browser has deleted the database: the owner must open a new `PersonChat`. */
  storeLost(): void;
}

/** The chats of one user on this phone, from opening the database to the log-out. */
export class PersonChat implements EventLinkOwner, OutboxOwner {
  readonly reader: ChatReader;
  readonly link: EventLink;
  private readonly media = new LocalMedia();
  private readonly service: ChatService;
  private readonly outbox: Outbox;
  private hasEnded = false;
  /**
   * Set by `enter`. While it is false, `prepareHello` logs in again before the link opens a
   * socket.
   */
  private hasLoggedIn = false;
  /** The last event that this tab has passed to its listeners. Another tab may have stored more. */
  private position: { log: string; seq: number };
  /**
   * Undefined makes `tellUnreadCount` report the next known total, even if it equals the one told
   * before.
   */
  private toldUnreadCount: number | undefined;
  /** Ids of own messages, with true once the listeners know that the message was accepted. */
  private readonly ownMessages = new Map<string, boolean>();
  private lastReadsSent = Promise.resolve();
  private readonly tell: TellListeners;
  endTry = () => {};

  private constructor(
    readonly userId: string,
    { url, webSocket = WebSocket }: ChatClientOptions,
    backoff: RetryBackoff,
    private readonly owner: PersonChatOwner,
    private readonly store: ChatStore,
    { device, log, seq }: Account,
  ) {
    this.tell = owner.tell;
    this.position = { log, seq };
    this.service = new ChatService(url, { userId, device }, backoff);
    this.outbox = new Outbox(store.pendingMessages, this.service, this);
    this.link = new EventLink(`${url.replace(/^http/, 'ws')}events`, webSocket, backoff, this);
    // Lets the reader wait for the first try. Later calls of `endTry` do nothing, because a
    // promise resolves just once.
    const firstTry = new Promise<true>((resolve) => {
      this.endTry = () => resolve(true);
    });
    const isConnected = () => this.link.isConnected;
    const connection = { isConnected, firstTry };
    this.reader = new ChatReader(userId, store, this.service, this.media, connection);
  }

  /**
   * Opening the store and reading the account are asynchronous, which a constructor can't be, so
   * this is the way to get an instance.
   */
  static async open(
    userId: string,
    options: ChatClientOptions,
    backoff: RetryBackoff,
    owner: PersonChatOwner,
  ): Promise<PersonChat> {
    const store = await ChatStore.open(nameChatDatabase(options.appId, userId));
    const account = await store.database.readAccount();
    return new PersonChat(userId, options, backoff, owner, store, account);
  }

  get signature(): string {
    return this.service.signature;
  }

  async logIn(signature: string): Promise<ChatResult> {
    this.service.signature = signature;
    // The answer to an earlier signature says nothing about the new one.
    this.hasLoggedIn = false;
    const answer = await this.enter();
    const kind = kindOfChatCode(answer.code);
    // The chat may have been closed during the request. Starting the link now would set it running
    // again after its `end`.
    if (this.hasEnded) return answer;
    // Starts the link also when the service can't be reached: its tries repeat the log-in through
    // `prepareHello`. After other answers no try follows, so `endTry` releases whoever waits for
    // the first one.
    if (kind === 'success' || kind === 'unreachable') this.link.start();
    else this.endTry();
    return answer;
  }

  private async enter(): Promise<ChatResult> {
    const { signature } = this.service;
    const answer = await this.service.ask('logIn', {});
    // `logIn` may have set another signature while this request was running. A late answer for the
    // old one must not change the flag.
    if (signature === this.service.signature) this.hasLoggedIn = answer.code === chatCode.success;
    return answer;
  }

  /** Closes the database first, so that late answers can't write into it. */
  async logOut(): Promise<ChatResult> {
    this.end();
    await this.store.closeAndForget();
    // The service object still holds the signature, without which `post` would refuse the call. No
    // database is needed for it.
    return this.service.ask('logOut', {});
  }

  close(): void {
    this.end();
    this.store.close();
  }

  private end(): void {
    this.hasEnded = true;
    // Also calls `retryNow` on the backoff that the service shares, so waiting retries wake up,
    // find that the chat has ended and stop.
    this.link.end();
    this.outbox.end();
    this.endTry();
    this.media.release();
  }

  /** For background work. After the log-out, errors of the closed database are expected. */
  private readonly report = (error: unknown) => {
    if (!this.hasEnded) console.warn('the chat goes on without:', error);
  };

  // The link

  async prepareHello(): Promise<ChatHello | undefined> {
    if (!this.hasLoggedIn) {
      const answer = await this.enter();
      if (kindOfChatCode(answer.code) !== 'unreachable' && answer.code) this.receiveRefusal(answer);
    }
    // Undefined makes this try fail, and the link pauses before the next. The hello carries the
    // position because `receiveEvents` accepts nothing but the event right after it.
    return this.hasLoggedIn ? { ...this.service.proof, ...this.position } : undefined;
  }

  async receiveWelcome({ log, seq, isOutdated }: ChatWelcome): Promise<void> {
    const hadLists = isOutdated && (await this.store.beginLog(log, seq));
    this.position = { log, seq };
    // The total of the new log must be told even if the number happens to be the same.
    if (isOutdated) this.toldUnreadCount = undefined;
    // The link calls `endTry` itself only when the connection has closed, so a successful first
    // try must be reported here.
    this.endTry();
    if (hadLists) this.tell((listener) => listener.listsOutdated?.());
    // Sends what was left while there was no connection. Neither this nor the reads are awaited,
    // so the link can go on to the events.
    void this.outbox.sendAll().catch(this.report);
    this.sendReads();
  }

  async receiveEvents(frames: readonly ChatEventFrame[]): Promise<boolean> {
    const { log, seq } = this.position;
    const last = frames.at(-1);
    // With a position of 41 the batch must begin with 42; if it ends with 44, the position becomes
    // 44. A batch that begins with 43 returns false, and the link reconnects with 41 in its hello.
    if (!last || frames[0]?.seq !== seq + 1) return false;
    const events = await this.store.keepEvents(log, frames);
    if (!events) return false;
    // Moves on only after the store has taken the events, so that a failed write leaves the old
    // position for the next hello.
    this.position = { log, seq: last.seq };
    await this.tellEvents(events);
    return true;
  }

  /** Stops reconnecting when only a new log-in can help. The listeners then start one. */
  receiveRefusal({ code }: ChatResult): void {
    const kind = kindOfChatCode(code);
    // The next try of the link then logs in again. The link keeps running for the kinds in the
    // line below.
    if (kind === 'notLoggedIn') this.hasLoggedIn = false;
    if (kind === 'notLoggedIn' || kind === 'unreachable' || kind === 'refused') return;
    this.link.end();
    this.tell((listener) =>
      kind === 'thrownOut' ? listener.kickedOffline?.() : listener.userSignatureExpired?.(),
    );
  }

  connectionChanged(isConnected: boolean): void {
    this.tell((listener) => listener.connectionChanged?.(isConnected));
  }

  storeLost(): void {
    this.owner.storeLost();
  }

  /** Keeps the order of the events, and merges neighbours of the same kind into one call. */
  private async tellEvents(events: readonly ChatEvent[]): Promise<void> {
    let received: ChatMessage[] = [];
    let changedIds = new Set<string>();
    const tellGathered = async () => {
      // Takes the gathered values out before telling: the listeners receive this very array, so
      // later events must go into a new one.
      const [messages, ids] = [received, changedIds];
      received = [];
      changedIds = new Set();
      if (messages.length > 0) this.tell((listener) => listener.messagesReceived?.(messages));
      await this.tellConversations([...ids]);
    };
    for (const event of events) {
      if (event.kind === 'message') {
        const message = this.reader.describeMessage(event.message);
        // A message posted in this tab is already known to the listeners, so its event counts as a
        // change and not as a new message.
        if (this.ownMessages.has(message.id)) this.messageAccepted(event.message);
        else received.push(message);
        // Own messages sent elsewhere are told as received once. The entry sends a repeat to
        // `messageAccepted`, which ignores it.
        if (message.sender.userId === this.userId) this.ownMessages.set(message.id, true);
      }
      if ('conversation' in event) {
        changedIds.add(event.conversation.id);
        continue;
      }
      await tellGathered();
      this.tell((listener) => callListener(listener, event));
    }
    await tellGathered();
    await this.tellUnreadCount();
    const groupIds = events.flatMap((event) => ('groupId' in event ? event.groupId : []));
    // Several events of one group cause one refresh. It isn't awaited, so the link can take its
    // next batch meanwhile.
    for (const groupId of new Set(groupIds)) void this.refreshGroup(groupId).catch(this.report);
  }

  private async tellConversations(ids: readonly string[]): Promise<void> {
    const found = await Promise.all(ids.map((id) => this.store.conversations.find(id)));
    // Conversations that are no longer stored are left out, and if none remain the listeners
    // aren't called.
    const kept = found.filter((conversation) => conversation !== undefined);
    if (kept.length === 0) return;
    const changed = await Promise.all(kept.map((one) => this.reader.describeConversation(one)));
    this.tell((listener) => listener.conversationsChanged?.(changed));
  }

  private async tellUnreadCount(): Promise<void> {
    const { totalUnreadCount } = await this.store.database.readAccount();
    if (totalUnreadCount === undefined || totalUnreadCount === this.toldUnreadCount) return;
    this.toldUnreadCount = totalUnreadCount;
    this.tell((listener) => listener.totalUnreadCountChanged?.(totalUnreadCount));
  }

  /** Keeps the cached group up to date: without a network, it tells whether the group is muted. */
  private async refreshGroup(groupId: string): Promise<void> {
    const isKnown = await this.store.database.readFact(toFactKey('getGroup', { groupId }));
    // Groups that were never cached aren't fetched just because an event mentions them.
    if (isKnown) await this.reader.learn('getGroup', { groupId });
  }

  // Conversations

  async markConversationRead(id: string): Promise<ChatResult> {
    // The change is stored and told first, and the service hears of it in the background. The
    // caller gets a success even without a network.
    if (await this.store.conversations.markRead(id)) {
      await this.tellConversations([id]);
      await this.tellUnreadCount();
      this.sendReads();
    }
    return succeed();
  }

  /** One after the other, so that an older position never overwrites a newer one. */
  private sendReads(): void {
    this.lastReadsSent = this.lastReadsSent
      .then(async () => {
        // Reads the list from the store, so positions that an earlier run couldn't send are
        // included.
        for (const read of await this.store.conversations.listReads()) {
          const { code } = await this.service.insist(
            () => this.service.ask('markConversationRead', read),
            () => this.hasEnded,
          );
          // A refused position is forgotten too, since sending it again would not help. After
          // other answers it stays stored for a later run.
          const hasAnswered = ['success', 'refused'].includes(kindOfChatCode(code));
          if (hasAnswered) await this.store.conversations.forgetRead(read);
        }
      })
      .catch(this.report);
  }

  async deleteConversation(id: string): Promise<ChatResult> {
    // Taken before the request, so the limit doesn't cover messages that arrive while it is
    // running.
    const upToOrder = await this.store.messages.findNewestOrder(id);
    const answer = await this.service.ask('deleteConversation', { id, upToOrder });
    if (answer.code !== chatCode.success) return answer;
    await this.store.forgetConversation(id, upToOrder);
    // A conversation that is still stored must not be reported as deleted.
    if (!(await this.store.conversations.find(id))) {
      this.tell((listener) => listener.conversationsDeleted?.([id]));
    }
    return answer;
  }

  // Messages

  async sendMessages(
    conversationId: string,
    contents: readonly OutgoingContent[],
  ): Promise<ChatResult<ChatMessage[]>> {
    const time = Date.now();
    const pendingMessages = contents.map((content) => ({
      id: generateUuid(),
      conversationId,
      time,
      ...toPendingContent(content),
    }));
    const newConversation = await this.describeNewConversation(conversationId);
    // Must be finished before `post`: the outbox finds its work by asking this store for the next
    // pending message.
    await this.store.pendingMessages.add(pendingMessages, newConversation);
    // Given to the described messages only, after storing. No finite place is larger.
    const place = Number.POSITIVE_INFINITY;
    return succeed(pendingMessages.map((pending) => this.post({ ...pending, place })));
  }

  /** For a first message: no event brings its conversation before the service has accepted it. */
  private async describeNewConversation(id: string): Promise<ConversationRow | undefined> {
    const key = toFactKey('getConversation', { id });
    const known = await this.store.database.readFact<WireConversation>(key);
    const { conversations } = this.store;
    // Without a cached description there is no row to add, and `add` gets undefined.
    return known && conversations.seal({ ...known, unreadCount: 0, lastMessage: undefined });
  }

  async resendMessage(id: string): Promise<ChatResult<ChatMessage>> {
    // The id stays the same, so the service doesn't count the message twice. If `renew` returns
    // nothing, the result is a success without data.
    const pending = await this.store.pendingMessages.renew(id, Date.now());
    return succeed(pending && this.post(pending));
  }

  /** Synchronous: the caller must get the "sending" message before the listeners hear that it was accepted. */
  private post(pending: PendingMessage): ChatMessage {
    const { id, conversationId } = pending;
    // Marks the message as own but not yet accepted. A resend sets it back to false, so that its
    // acceptance is told.
    this.ownMessages.set(id, false);
    this.outbox.send(conversationId);
    void this.tellConversations([conversationId]).catch(this.report);
    return this.reader.describePending(pending);
  }

  readNote(msgID: string): Promise<string | undefined> {
    return this.store.database.readFact(`note ${msgID}`);
  }

  keepNote(msgID: string, text: string): Promise<void> {
    return this.store.database.keepFact(`note ${msgID}`, text);
  }

  /** Called by the event and by the answer. Only the first call reaches the listeners. */
  messageAccepted(message: WireMessage): void {
    // Messages from an earlier start of the app have no entry here. They pass this check as well,
    // and their acceptance is told.
    if (this.ownMessages.get(message.id)) return;
    this.ownMessages.set(message.id, true);
    this.tell((listener) => listener.messageChanged?.(this.reader.describeMessage(message)));
  }

  messageRefused(pending: PendingMessage, refusal: ChatResult): void {
    this.tell((listener) =>
      listener.messageChanged?.(this.reader.describePending(pending), refusal),
    );
    void this.tellConversations([pending.conversationId]).catch(this.report);
  }
}

/** For events that aren't merged. Ignores kinds that a newer service has added. */
function callListener(
  listener: ChatListener,
  event: Exclude<ChatEvent, { conversation: WireConversation }>,
): void {
  if (event.kind === 'conversationDeleted') listener.conversationsDeleted?.([event.id]);
  else if (event.kind === 'groupMuted') listener.groupMuted?.(event.groupId, event.isMuted);
  else if (event.kind === 'groupGone') listener.groupGone?.(event.groupId);
  else if (event.kind === 'membersEntered') {
    listener.membersEntered?.(event.groupId, event.members);
  } else if (event.kind === 'memberExited') {
    listener.memberExited?.(event.groupId, event.member, event.operator);
  }
}
