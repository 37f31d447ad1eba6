import type { ChatEventFrame } from '../chatProtocol';
import { type Changes, ChatDatabase, readAccount, strict, writeAccount } from './ChatDatabase';
import { KeptConversations } from './KeptConversations';
import { forgetPast, KeptMessages, keepNewMessage } from './KeptMessages';
import { deleteLetter, deleteRefusedLetters, Letters } from './Letters';

/** What one person's phone knows of their chats, kept as new as the service by its events. */
export class ChatStore {
  readonly messages: KeptMessages;
  readonly conversations: KeptConversations;
  readonly letters: Letters;

  private constructor(readonly database: ChatDatabase) {
    this.messages = new KeptMessages(database);
    this.conversations = new KeptConversations(database, this.messages);
    this.letters = new Letters(database, this.messages);
  }

  static async open(name: string): Promise<ChatStore> {
    return new ChatStore(await ChatDatabase.open(name));
  }

  /**
   * Events and their numbers go into the database together. Several tabs bring the same ones: what is
   * there already stays as it is. False when some are missing in between, or in another log.
   */
  async keepEvents(log: string, frames: readonly ChatEventFrame[]): Promise<boolean> {
    const events = await Promise.all(
      frames.map(async ({ seq, event }) => ({
        seq,
        event,
        message: event.kind === 'message' ? await this.messages.seal(event.message) : undefined,
        conversation:
          'conversation' in event ? await this.conversations.seal(event.conversation) : undefined,
      })),
    );
    return this.database.change(async (changes) => {
      const account = await readAccount(changes);
      if (account.log !== log) return false;
      let isWhole = true;
      for (const { seq, event, message, conversation } of events) {
        isWhole = seq <= account.seq + 1;
        if (!isWhole) break;
        if (seq <= account.seq) continue;
        account.seq = seq;
        if ('totalUnreadCount' in event) account.totalUnreadCount = event.totalUnreadCount;
        if (conversation) void changes.objectStore('conversations').put(conversation);
        if (message) await keepNewMessage(changes, message);
        if (event.kind === 'message') await deleteLetter(changes, event.message.id);
        if (event.kind === 'conversationDeleted') {
          account.forgottenCount++;
          await forgetPast(changes, event.id, Number.POSITIVE_INFINITY);
          await deleteRefusedLetters(changes, event.id);
        }
      }
      writeAccount(changes, account);
      return isWhole;
    });
  }

  /**
   * Forgets the lists, unless another tab has gone on from there already. False when nobody had asked for
   * any.
   */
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

  /** What came after this message stays. */
  forgetConversation(id: string, upToOrder: number): Promise<void> {
    return this.database.change(async (changes) => {
      const account = await readAccount(changes);
      writeAccount(changes, { ...account, forgottenCount: account.forgottenCount + 1 });
      await forgetPast(changes, id, upToOrder);
      await deleteRefusedLetters(changes, id);
    });
  }

  /** Only what waits stays, for the same person's next log-in. Nothing gets in any more. */
  closeAndForget(): Promise<void> {
    return this.database.closeAfter(() =>
      this.database.change(async (changes) => {
        forgetLists(changes);
        void changes.objectStore('reads').clear();
        void changes.objectStore('facts').clear();
        await deleteRefusedLetters(changes);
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
