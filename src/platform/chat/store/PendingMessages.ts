import type { WireMessage } from '../chatProtocol';
import type { MessageContent } from '../chatTypes';
import {
  type Changes,
  type ChatDatabase,
  type ConversationRow,
  type FileBytes,
  type PendingFiles,
  type PendingRow,
  strict,
} from './ChatDatabase';
import { findNewestOrder, type KeptMessages, keepAcceptedMessage } from './KeptMessages';

/** A message that the service hasn't accepted: it waits to be sent, or was refused. */
export type PendingMessage = Omit<PendingRow, 'sealed' | 'files'> & {
  content: MessageContent;
  files: PendingFiles;
};

const last = Number.POSITIVE_INFINITY;

export const isWaiting = ({ place }: Pick<PendingMessage, 'place'>) => place === last;

export class PendingMessages {
  constructor(
    private readonly database: ChatDatabase,
    private readonly messages: KeptMessages,
  ) {}

  private readonly unseal = async ({
    sealed,
    files,
    ...pending
  }: PendingRow): Promise<PendingMessage> => ({
    ...pending,
    files: toBlobs(files),
    content: await this.database.unseal<MessageContent>(pending.id, sealed),
  });

  /**
   * Settles when the messages are on the disk: all of them, or none. Stores `newConversation` if the phone doesn't have
   * it yet.
   */
  async add(
    pendingMessages: readonly Omit<PendingMessage, 'place'>[],
    newConversation?: ConversationRow,
  ): Promise<void> {
    const rows = await Promise.all(
      pendingMessages.map(async ({ content, ...pending }) => {
        const sealed = await this.database.seal(pending.id, content);
        return { ...pending, sealed, place: last };
      }),
    );
    const addAll = (added: readonly PendingRow[]) =>
      this.database.change(async (changes) => {
        for (const row of added) await addLast(changes, row, newConversation);
      }, strict);
    try {
      await addAll(rows);
    } catch (error) {
      if (!rows.some(({ files }) => files.url)) throw error;
      const toStorable = async (row: (typeof rows)[number]) => ({
        ...row,
        files: await toBytes(row.files),
      });
      await addAll(await Promise.all(rows.map(toStorable)));
    }
  }

  /** Puts a refused message at the end of the queue. */
  async renew(id: string, time: number): Promise<PendingMessage | undefined> {
    const row = await this.database.change(async (changes) => {
      const stored = changes.objectStore('letters');
      const old = await stored.index('byId').get(id);
      if (!old || isWaiting(old)) return old;
      const { number = 0, ...pending } = old;
      void stored.delete(number);
      const renewed = { ...pending, time, place: last };
      await addLast(changes, renewed);
      return renewed;
    }, strict);
    return row && this.unseal(row);
  }

  /** The next message to send in a conversation. */
  async findNext(conversationId: string): Promise<PendingMessage | undefined> {
    const range = IDBKeyRange.bound([conversationId, last], [conversationId, last, []]);
    const row = await (await this.database.take()).getFromIndex('letters', 'byPlace', range);
    return row && this.unseal(row);
  }

  /** The pending messages that are shown before this order. Newest first. */
  async list(conversationId: string, beforeOrder: number): Promise<PendingMessage[]> {
    const end = beforeOrder === last ? [] : beforeOrder;
    const range = IDBKeyRange.bound([conversationId], [conversationId, end], false, true);
    const rows = await (await this.database.take()).getAllFromIndex('letters', 'byPlace', range);
    return Promise.all(rows.reverse().map(this.unseal));
  }

  /** The newest pending message after the last accepted one. */
  async findLast(conversationId: string, lastOrder: number): Promise<PendingMessage | undefined> {
    const range = IDBKeyRange.bound([conversationId, lastOrder], [conversationId, []]);
    const { store } = (await this.database.take()).transaction('letters');
    const cursor = await store.index('byPlace').openCursor(range, 'prev');
    return cursor ? this.unseal(cursor.value) : undefined;
  }

  async listConversationIds(): Promise<string[]> {
    const rows = await (await this.database.take()).getAll('letters');
    return [...new Set(rows.filter(isWaiting).map(({ conversationId }) => conversationId))];
  }

  /** Stores the URLs of uploaded files, so that a retry doesn't upload them again. */
  async keepContent(id: string, content: MessageContent): Promise<void> {
    const sealed = await this.database.seal(id, content);
    await this.database.change(async (changes) => {
      const stored = changes.objectStore('letters');
      const row = await stored.index('byId').get(id);
      if (row) void stored.put({ ...row, sealed });
    });
  }

  /** Replaces the pending message by the accepted one. Its event may come before or after. */
  async accept(message: WireMessage): Promise<void> {
    const row = await this.messages.seal(message);
    const { conversationId, order, time } = message;
    await this.database.change(async (changes) => {
      await deletePending(changes, message.id);
      await keepAcceptedMessage(changes, row);
      const conversations = changes.objectStore('conversations');
      const conversation = await conversations.get(conversationId);
      if (!conversation || conversation.lastOrder >= order) return;
      const newest = { newness: -time, lastOrder: order, lastMessage: row };
      void conversations.put({ ...conversation, ...newest });
    });
  }

  /**
   * Marks a message as refused. It is shown after the newest message of that moment. Returns undefined when another
   * tab has done so already.
   */
  async refuse(id: string, lastOrder = 0): Promise<PendingMessage | undefined> {
    const row = await this.database.change(async (changes) => {
      const stored = changes.objectStore('letters');
      const waiting = await stored.index('byId').get(id);
      if (!waiting || !isWaiting(waiting)) return undefined;
      const newestOrder = await findNewestOrder(changes, waiting.conversationId);
      const place = Math.max(newestOrder, lastOrder);
      const refused = { ...waiting, place };
      void stored.put(refused);
      return refused;
    });
    return row && this.unseal(row);
  }
}

async function toBytes(files: PendingFiles): Promise<PendingRow['files']> {
  const read = async ([name, file]: [string, Blob]): Promise<[string, FileBytes]> => [
    name,
    { bytes: await file.arrayBuffer(), type: file.type },
  ];
  return Object.fromEntries(await Promise.all(Object.entries(files).map(read)));
}

function toBlobs(files: PendingRow['files']): PendingFiles {
  const entries = Object.entries(files).map(([name, file]) => [
    name,
    file instanceof Blob ? file : new Blob([file.bytes], { type: file.type }),
  ]);
  return Object.fromEntries(entries);
}

/** Also moves the conversation to the top of the list. */
async function addLast(
  changes: Changes,
  pending: PendingRow,
  newConversation?: ConversationRow,
): Promise<void> {
  void changes.objectStore('letters').add(pending);
  const conversations = changes.objectStore('conversations');
  const conversation = (await conversations.get(pending.conversationId)) ?? newConversation;
  if (conversation) void conversations.put({ ...conversation, newness: -pending.time });
}

export async function deletePending(changes: Changes, id: string): Promise<void> {
  const stored = changes.objectStore('letters');
  const number = await stored.index('byId').getKey(id);
  if (number) void stored.delete(number);
}

/** Without an id, in all conversations. */
export async function deleteRefused(changes: Changes, conversationId?: string) {
  const stored = changes.objectStore('letters');
  for (let at = await stored.openCursor(); at; at = await at.continue()) {
    const isMeant = !conversationId || at.value.conversationId === conversationId;
    if (isMeant && !isWaiting(at.value)) void at.delete();
  }
}
