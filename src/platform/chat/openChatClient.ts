/*
 * Routes chat calls to the one open chat in `chat`. Opening and log-out pass through `enqueue`,
 * while most questions go through `ask`, which turns failures into result codes. The object in
 * `chat` also decides what is still valid: answers, events and reports of a lost store count only
 * if they come from the current one. Until `openStore` or `logIn` has opened a chat, `ask` answers
 * that nobody is logged in.
 */
import { RetryBackoff } from '../RetryBackoff';
import type { ChatClient, ChatListener } from './chatClient';
import { chatCode } from './chatCodes';
import type { ChatResult } from './chatTypes';
import {
  type ChatClientOptions,
  PersonChat,
  type PersonChatOwner,
  type TellListeners,
} from './PersonChat';
import { LostStoreError } from './store/ChatDatabase';

const notLoggedIn = { code: chatCode.notLoggedIn, description: '用户没有登录IM' };

export function openChatClient(options: ChatClientOptions): ChatClient {
  return new BrowserChatClient(options);
}

/** Forwards calls to the chats of the logged-in user. Drops answers that arrive after a change of user. */
class BrowserChatClient implements ChatClient {
  private readonly listeners = new Set<ChatListener>();
  private readonly backoff = new RetryBackoff();
  /**
   * Aborted once, by `dispose`. That removes both browser listeners and keeps later openings from
   * succeeding.
   */
  private readonly ending = new AbortController();
  private chat: PersonChat | undefined;
  /** Opening and log-out run one after the other. */
  private lastStep: Promise<unknown> = Promise.resolve();

  constructor(private readonly options: ChatClientOptions) {
    const { signal } = this.ending;
    // Reads `this.chat` when the event fires, so one listener serves whichever user is logged in
    // then.
    globalThis.addEventListener?.('online', () => this.chat?.link.renew(), { signal });
    const check = () => document.visibilityState === 'visible' && this.chat?.link.check();
    globalThis.document?.addEventListener('visibilitychange', check, { signal });
  }

  get userId(): string {
    return this.chat?.userId ?? '';
  }

  openStore(userId: string): Promise<void> {
    return this.enqueue(async () => {
      // Checked inside the queue, so two quick calls for the same user open the store once.
      if (this.chat?.userId === userId) return;
      await this.leave();
      // `dispose` may have run while this step was waiting or logging out the former user.
      this.ending.signal.throwIfAborted();
      const owner: PersonChatOwner = {
        tell: (call) => {
          // Drops what a former user's chat still reports. `chat` is declared below, so the
          // owner's functions must not be called before it is assigned.
          if (chat === this.chat) this.tell(call);
        },
        storeLost: () => void this.beginAnew(chat),
      };
      const chat: PersonChat = await PersonChat.open(userId, this.options, this.backoff, owner);
      this.chat = chat;
      // A `dispose` during the opening found no chat to close, so it is closed here.
      if (this.ending.signal.aborted) this.close();
    });
  }

  async logIn(userId: string, signature: string): Promise<ChatResult> {
    await this.openStore(userId);
    return this.ask((chat) => chat.logIn(signature));
  }

  /** The browser has deleted the database: load everything from the service again. */
  private async beginAnew(lost: PersonChat): Promise<void> {
    // A failed question and `storeLost` can report the same loss. The first report clears `chat`,
    // so the second one ends here.
    if (lost !== this.chat) return;
    // With the old chat still in place, `openStore` would see the same user and return without
    // opening anything.
    this.close();
    try {
      await this.logIn(lost.userId, lost.signature);
      this.tell((listener) => listener.listsOutdated?.());
    } catch (error) {
      console.warn('no chats until the next start:', error);
    }
  }

  logOut(): Promise<ChatResult> {
    return this.enqueue(() => this.leave());
  }

  private async leave(): Promise<ChatResult> {
    const { chat } = this;
    // Cleared before the log-out is awaited, so that new questions are refused at once and answers
    // under way are dropped.
    this.chat = undefined;
    return chat ? chat.logOut() : notLoggedIn;
  }

  private enqueue<T>(step: () => Promise<T>): Promise<T> {
    const done = this.lastStep.then(step);
    // The queue swallows the failure so that later steps still run. The caller gets it through
    // `done`.
    this.lastStep = done.catch(() => {});
    return done;
  }

  private tell(call: Parameters<TellListeners>[0]): void {
    // Goes through a copy: a listener added during the loop would otherwise get this call too.
    for (const listener of [...this.listeners]) {
      try {
        call(listener);
      } catch (error) {
        console.error('a chat listener failed:', error);
      }
    }
  }

  private async ask<Data>(
    question: (chat: PersonChat) => Promise<ChatResult<Data>>,
  ): Promise<ChatResult<Data>> {
    const { chat } = this;
    if (!chat) return notLoggedIn;
    try {
      const answer = await question(chat);
      // Compares objects, not user ids: an answer is also dropped if the same user's chat was
      // closed and opened again meanwhile.
      return chat === this.chat ? answer : notLoggedIn;
    } catch (error) {
      if (chat !== this.chat) return notLoggedIn;
      console.warn('chat store out of order:', error);
      // Not awaited: the caller gets the error code now, while the store is loaded anew in the
      // background.
      if (error instanceof LostStoreError) void this.beginAnew(chat);
      return { code: chatCode.notStored, description: '手机存储出错，请稍后重试' };
    }
  }

  listConversations = (nextSeq: string) =>
    this.ask((chat) => chat.reader.listConversations(nextSeq));
  getConversation = (id: string) => this.ask((chat) => chat.reader.getConversation(id));
  getTotalUnreadCount = () => this.ask((chat) => chat.reader.getTotalUnreadCount());
  markConversationRead = (id: string) => this.ask((chat) => chat.markConversationRead(id));
  deleteConversation = (id: string) => this.ask((chat) => chat.deleteConversation(id));

  listMessages: ChatClient['listMessages'] = (...query) =>
    this.ask((chat) => chat.reader.listMessages(...query));
  findMessage = (msgID: string) => this.ask((chat) => chat.reader.findMessage(msgID));
  sendMessages: ChatClient['sendMessages'] = (conversationId, contents) =>
    this.ask((chat) => chat.sendMessages(conversationId, contents));
  resendMessage = (id: string) => this.ask((chat) => chat.resendMessage(id));

  /**
   * Notes bypass `ask`: without a chat, reading gives an empty text and writing does nothing,
   * while storage errors reach the caller.
   */
  getLocalCustomData = async (msgID: string) => (await this.chat?.readNote(msgID)) ?? '';
  setLocalCustomData = async (msgID: string, text: string) => this.chat?.keepNote(msgID, text);

  getUsersInfo = (userIds: readonly string[]) =>
    this.ask((chat) => chat.reader.getUsersInfo(userIds));
  getGroup = (groupId: string) => this.ask((chat) => chat.reader.learn('getGroup', { groupId }));
  listGroupMembers = (groupId: string, count: number) =>
    this.ask((chat) => chat.reader.learn('listGroupMembers', { groupId, count }));

  addListener(listener: ChatListener): () => void {
    this.listeners.add(listener);
    // A listener added twice is held once, so the first removal ends both.
    return () => this.listeners.delete(listener);
  }

  dispose(): void {
    // Aborts first, so that an opening under way closes its own chat when it finishes. The user
    // isn't logged out.
    this.ending.abort();
    this.close();
  }

  private close(): void {
    this.chat?.close();
    this.chat = undefined;
  }
}
