import type { ChatEvent, ChatEventFrame } from '../chatProtocol';
import {
  type Account,
  type Changes,
  ChatDatabase,
  type ConversationRow,
  type MessageRow,
  readAccount,
  strict,
  writeAccount,
} from './ChatDatabase';
import { KeptConversations } from './KeptConversations';
import { forgetPast, KeptMessages, keepNewMessage } from './KeptMessages';
import { deletePending, deleteRefused, PendingMessages } from './PendingMessages';

interface EventRows {
  message: MessageRow | undefined;
  conversation: ConversationRow | undefined;
}

/** The cache of one user's chats. Events of the service keep it up to date. */
export class ChatStore {
  readonly messages: KeptMessages;
  readonly conversations: KeptConversations;
  readonly pendingMessages: PendingMessages;

  private constructor(readonly database: ChatDatabase) {
    this.messages = new KeptMessages(database);
    this.conversations = new KeptConversations(database, this.messages);
    this.pendingMessages = new PendingMessages(database, this.messages);
  }

  static async open(name: string): Promise<ChatStore> {
    return new ChatStore(await ChatDatabase.open(name));
  }

  /**
   * Stores events and their numbers in one transaction. Skips events that another tab has stored already. Returns the
   * events without those that can't be stored, or undefined when some are missing in between or the log is another one.
   */
  async keepEvents(
    log: string,
    frames: readonly ChatEventFrame[],
  ): Promise<ChatEvent[] | undefined> {
    const events = await Promise.all(
      frames.map(async ({ seq, event }) => ({
        seq,
        event,
        rows: await this.seal(event).catch(skip),
      })),
    );
    return this.database.change(async (changes) => {
      const account = await readAccount(changes);
      if (account.log !== log) return undefined;
      const kept: ChatEvent[] = [];
      let isWhole = true;
      for (const { seq, event, rows } of events) {
        isWhole = seq <= account.seq + 1;
        if (!isWhole) break;
        const isKnown = seq <= account.seq;
        if (!isKnown) account.seq = seq;
        if (rows && (isKnown || (await keepEvent(changes, account, event, rows).catch(skip)))) {
          kept.push(event);
        }
      }
      writeAccount(changes, account);
      return isWhole ? kept : undefined;
    });
  }

  private async seal(event: ChatEvent): Promise<EventRows> {
    return {
      message: event.kind === 'message' ? await this.messages.seal(event.message) : undefined,
      conversation:
        'conversation' in event ? await this.conversations.seal(event.conversation) : undefined,
    };
  }

  /** Clears the lists, unless another tab has done so already. Returns false when there was nothing to clear. */
  beginLog(log: string, seq: number): Promise<boolean> {
    return this.database.change(async (changes) => {
      const account = await readAccount(changes);
      if (account.log === log && account.seq >= seq) return true;
      const isFresh = !account.log && !account.listed;
      const hadLists = !isFresh || (await changes.objectStore('messages').count()) > 0;
      forgetLists(changes);
      const { device, forgottenCount } = account;
      writeAccount(changes, { device, forgottenCount: forgottenCount + 1, log, seq });
      return hadLists;
    });
  }

  /** Deletes messages up to this order. */
  forgetConversation(id: string, upToOrder: number): Promise<void> {
    return this.database.change(async (changes) => {
      const account = await readAccount(changes);
      writeAccount(changes, { ...account, forgottenCount: account.forgottenCount + 1 });
      await forgetPast(changes, id, upToOrder);
      await deleteRefused(changes, id);
    });
  }

  /** Deletes all but pending messages, which stay for the next log-in, and refuses later changes. */
  closeAndForget(): Promise<void> {
    return this.database.closeAfter(() =>
      this.database.change(async (changes) => {
        forgetLists(changes);
        void changes.objectStore('reads').clear();
        void changes.objectStore('facts').clear();
        await deleteRefused(changes);
        const { device, forgottenCount } = await readAccount(changes);
        writeAccount(changes, { device, forgottenCount: forgottenCount + 1, log: '', seq: 0 });
      }, strict),
    );
  }

  close(): void {
    void this.database.closeAfter(async () => {});
  }
}

function forgetLists(changes: Changes): void {
  void changes.objectStore('conversations').clear();
  void changes.objectStore('messages').clear();
  void changes.objectStore('wholePasts').clear();
}

/** Resolves with true. Rejects if the event itself is at fault: with a full phone, the whole transaction fails. */
async function keepEvent(
  changes: Changes,
  account: Account,
  event: ChatEvent,
  { message, conversation }: EventRows,
): Promise<true> {
  if (event.kind === 'message') await deletePending(changes, event.message.id);
  if (message) await keepNewMessage(changes, message);
  if (conversation) void changes.objectStore('conversations').put(conversation);
  if (event.kind === 'conversationDeleted') {
    await forgetPast(changes, event.id, Number.POSITIVE_INFINITY);
    // Somebody who enters a group again can also read what was written meanwhile.
    void changes.objectStore('wholePasts').delete(event.id);
    await deleteRefused(changes, event.id);
    account.forgottenCount++;
  }
  if ('totalUnreadCount' in event) account.totalUnreadCount = event.totalUnreadCount;
  return true;
}

/** Events are untrusted: one that can't be stored must not hold up all later ones. */
const skip = (error: unknown): undefined => void console.warn('chat event skipped:', error);
