import type { WireMessage } from '../chatProtocol';
import { type Changes, type ChatDatabase, type MessageRow, readAccount } from './ChatDatabase';

interface KeptPage {
  messages: WireMessage[];
  /** Whether the cache goes back to the conversation's first message. */
  isWhole: boolean;
  /** Infinite when no message is cached. */
  oldestOrder: number;
  forgottenCount: number;
}

/**
 * Cached messages. Those of a conversation never have a gap: events add newer ones, pages from the service add older
 * ones, and a message that would leave a gap isn't stored.
 */
export class KeptMessages {
  constructor(private readonly database: ChatDatabase) {}

  async seal(message: WireMessage): Promise<MessageRow> {
    const { conversationId, order, msgID } = message;
    const sealed = await this.database.seal(msgID, message);
    return { conversationId, newness: -order, msgID, sealed };
  }

  readonly unseal = ({ msgID, sealed }: MessageRow): Promise<WireMessage> =>
    this.database.unseal(msgID, sealed);

  /** Newest first. An infinite `beforeOrder` asks for the first page. */
  async list(conversationId: string, beforeOrder: number, count: number): Promise<KeptPage> {
    const database = await this.database.take();
    const transaction = database.transaction(['account', 'messages', 'wholePasts']);
    const messages = transaction.objectStore('messages');
    const range = IDBKeyRange.bound([conversationId, -beforeOrder], [conversationId, []], true);
    const [rows, oldest, wholePast, account] = await Promise.all([
      messages.getAll(range, count),
      messages.openKeyCursor(pastOf(conversationId), 'prev'),
      transaction.objectStore('wholePasts').get(conversationId),
      transaction.objectStore('account').get('account'),
    ]);
    return {
      messages: await Promise.all(rows.map(this.unseal)),
      isWhole: wholePast === true,
      oldestOrder: oldest ? -oldest.key[1] : Number.POSITIVE_INFINITY,
      forgottenCount: account?.forgottenCount ?? 0,
    };
  }

  async find(msgID: string): Promise<WireMessage | undefined> {
    const row = await (await this.database.take()).getFromIndex('messages', 'byMsgID', msgID);
    return row && this.unseal(row);
  }

  /** 0 for an unknown conversation. */
  findNewestOrder(conversationId: string): Promise<number> {
    return this.database.change((changes) => findNewestOrder(changes, conversationId));
  }

  /** Stores a page from the service, unless that would leave a gap. */
  async keep(
    conversationId: string,
    beforeOrder: number,
    page: { messages: readonly WireMessage[]; isWhole: boolean; forgottenCount: number },
  ): Promise<void> {
    const rows = await Promise.all(page.messages.map((message) => this.seal(message)));
    await this.database.change(async (changes) => {
      if ((await readAccount(changes)).forgottenCount !== page.forgottenCount) return;
      const messages = changes.objectStore('messages');
      const last = rows.at(-1);
      if (Number.isFinite(beforeOrder)) {
        if ((await findOldestOrder(changes, conversationId)) > beforeOrder) {
          for (const row of rows) noteLeftOut(row);
          return;
        }
      } else if (last) {
        // Older events may have started the cache meanwhile. The events in between still come: begin with this page.
        const below = [conversationId, last.newness];
        void messages.delete(IDBKeyRange.bound(below, [conversationId, []], true));
      }
      for (const row of rows) void messages.put(row);
      if (page.isWhole) void changes.objectStore('wholePasts').put(true, conversationId);
    });
  }
}

const pastOf = (conversationId: string) =>
  IDBKeyRange.bound([conversationId], [conversationId, []]);

/** Infinite when no message is cached. */
async function findOldestOrder(changes: Changes, conversationId: string): Promise<number> {
  const messages = changes.objectStore('messages');
  const oldest = await messages.openKeyCursor(pastOf(conversationId), 'prev');
  return oldest ? -oldest.key[1] : Number.POSITIVE_INFINITY;
}

export async function findNewestOrder(changes: Changes, conversationId: string): Promise<number> {
  const conversation = await changes.objectStore('conversations').get(conversationId);
  const newest = await changes.objectStore('messages').getKey(pastOf(conversationId));
  return Math.max(conversation?.lastOrder ?? 0, newest ? -newest[1] : 0);
}

/** For events, which never leave a gap: the first one may start the cache of a conversation. */
export async function keepNewMessage(changes: Changes, row: MessageRow): Promise<void> {
  const isFirst = (await findOldestOrder(changes, row.conversationId)) === Number.POSITIVE_INFINITY;
  if (isFirst || (await joinsOn(changes, row))) void changes.objectStore('messages').put(row);
  else noteLeftOut(row);
}

/** For the answer to `send`. After a retry it may be old, so it can't start the cache. */
export async function keepAcceptedMessage(changes: Changes, row: MessageRow): Promise<void> {
  if (await joinsOn(changes, row)) void changes.objectStore('messages').put(row);
  else noteLeftOut(row);
}

const noteLeftOut = ({ msgID, newness }: MessageRow): void =>
  console.debug(`message ${msgID} of order ${-newness} doesn't join on: not kept`);

/** Whether the message is newer than the cached ones. Events bring the messages in between. */
async function joinsOn(changes: Changes, { conversationId, newness }: MessageRow) {
  const isWhole = await changes.objectStore('wholePasts').get(conversationId);
  return isWhole || (await findOldestOrder(changes, conversationId)) <= -newness;
}

export async function forgetPast(
  changes: Changes,
  conversationId: string,
  upToOrder: number,
): Promise<void> {
  const range = IDBKeyRange.bound([conversationId, -upToOrder], [conversationId, []]);
  void changes.objectStore('messages').delete(range);
  const conversations = changes.objectStore('conversations');
  const conversation = await conversations.get(conversationId);
  if (conversation && conversation.lastOrder <= upToOrder)
    void conversations.delete(conversationId);
}
