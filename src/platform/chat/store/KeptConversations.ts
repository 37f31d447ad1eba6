/*
 * Caches the service's list of conversations as a gapless first part, newest first, which `keep`
 * extends page by page and `list` reads. `keep` and `keepTotalUnreadCount` take the
 * `forgottenCount` from before the request and store nothing if it has changed since. `markRead`
 * leaves a read position in `reads`, where it stays until `forgetRead` gets the same position
 * back.
 */
import type { WireConversation } from '../chatProtocol';
import {
  type ChatDatabase,
  type ConversationPlace,
  type ConversationRow,
  readAccount,
  writeAccount,
} from './ChatDatabase';
import { findNewestOrder, type KeptMessages } from './KeptMessages';

/** The cached first part of the service's list of conversations. */
export class KeptConversations {
  constructor(
    private readonly database: ChatDatabase,
    private readonly messages: KeptMessages,
  ) {}

  async seal(conversation: WireConversation): Promise<ConversationRow> {
    // Whatever isn't named here is encrypted as `shown`, including fields added later. Time 1700
    // gives newness -1700, which sorts before -1600; a conversation without a message gets zero
    // and comes after those.
    const { id, unreadCount, lastMessage, ...shown } = conversation;
    return {
      id,
      unreadCount,
      newness: -(lastMessage?.time ?? 0),
      lastOrder: lastMessage?.order ?? 0,
      lastMessage: lastMessage && (await this.messages.seal(lastMessage)),
      sealed: await this.database.seal(id, shown),
    };
  }

  private readonly unseal = async (row: ConversationRow): Promise<WireConversation> => {
    const { id, unreadCount, sealed, lastMessage } = row;
    const shown = await this.database.unseal<WireConversation>(id, sealed);
    const last = lastMessage && (await this.messages.unseal(lastMessage));
    // The count comes from the unencrypted part of the row, so `markRead` can change it without
    // sealing again.
    return { ...shown, id, unreadCount, lastMessage: last };
  };

  async list(after: ConversationPlace | undefined, count: number) {
    const { listed, forgottenCount } = await this.database.readAccount();
    const first = after ?? [Number.NEGATIVE_INFINITY];
    // An unfinished list ends at the last place loaded. Older conversations that came through
    // events lie beyond it and are left out, since others may be missing in between.
    const last = listed?.isFinished ? [Number.POSITIVE_INFINITY] : listed?.last;
    // `IDBKeyRange.bound` throws if the lower bound is above the upper one, or equal to it when
    // one is excluded.
    const hasMore = last && indexedDB.cmp(first, last) < 0;
    // Excludes `first` and includes `last`: after [-50, 'b'] with the end at [-30, 'd'], the rows
    // behind b up to and including d follow.
    const range = hasMore && IDBKeyRange.bound(first, last, true);
    const database = await this.database.take();
    const rows = range
      ? await database.getAllFromIndex('conversations', 'byPlace', range, count)
      : [];
    const lastRow = rows.at(-1);
    return {
      conversations: await Promise.all(rows.map(this.unseal)),
      last: lastRow && toPlace(lastRow),
      listed,
      forgottenCount,
    };
  }

  async find(id: string): Promise<WireConversation | undefined> {
    const row = await (await this.database.take()).get('conversations', id);
    return row && this.unseal(row);
  }

  /** Stores the next page of the service's list. Conversations from events are newer, so they aren't overwritten. */
  async keep(
    conversations: readonly WireConversation[],
    listed: { nextSeq: string; isFinished: boolean },
    forgottenCount: number,
  ): Promise<void> {
    // Sealed before the transaction begins, because IndexedDB commits a transaction that is left
    // waiting for other work.
    const rows = await Promise.all(conversations.map((one) => this.seal(one)));
    await this.database.change(async (changes) => {
      const account = await readAccount(changes);
      if (account.forgottenCount !== forgottenCount) return;
      const kept = changes.objectStore('conversations');
      for (const row of rows) if (!(await kept.getKey(row.id))) void kept.put(row);
      const lastRow = rows.at(-1);
      // An empty page leaves the end where it was, but its `nextSeq` and `isFinished` are still
      // stored.
      const last = lastRow ? toPlace(lastRow) : account.listed?.last;
      writeAccount(changes, { ...account, listed: { ...listed, last } });
    });
  }

  /** Returns false when nothing was unread. */
  markRead(id: string): Promise<boolean> {
    return this.database.change(async (changes) => {
      const conversations = changes.objectStore('conversations');
      const row = await conversations.get(id);
      const upToOrder = await findNewestOrder(changes, id);
      // A conversation without a cached row goes on: its position is stored, though there is no
      // count to lower.
      if (row?.unreadCount === 0 || upToOrder === 0) return false;
      void changes.objectStore('reads').put(upToOrder, id);
      if (!row) return true;
      void conversations.put({ ...row, unreadCount: 0 });
      const account = await readAccount(changes);
      if (account.totalUnreadCount === undefined) return true;
      // A total of 5 with 3 unread here becomes 2. The limit keeps a total that lags behind the
      // row from going below zero.
      const totalUnreadCount = Math.max(0, account.totalUnreadCount - row.unreadCount);
      writeAccount(changes, { ...account, totalUnreadCount });
      return true;
    });
  }

  /** A count from an event that came meanwhile is newer, and stays. Returns the valid one. */
  keepTotalUnreadCount(count: number, forgottenCount: number): Promise<number> {
    return this.database.change(async (changes) => {
      const account = await readAccount(changes);
      // `count` is used only if no total is stored: with 4 stored and 7 given, 4 stays and is
      // returned.
      const { totalUnreadCount = count } = account;
      if (account.forgottenCount === forgottenCount) {
        writeAccount(changes, { ...account, totalUnreadCount });
      }
      return totalUnreadCount;
    });
  }

  /** Read positions that the service hasn't confirmed yet. */
  async listReads(): Promise<{ id: string; upToOrder: number }[]> {
    const { store } = (await this.database.take()).transaction('reads');
    // Both requests share one transaction and return in key order, so the same index belongs to
    // the same conversation.
    const [ids, orders] = await Promise.all([store.getAllKeys(), store.getAll()]);
    return ids.map((id, index) => ({ id, upToOrder: orders[index] ?? 0 }));
  }

  /** Call when the service has confirmed the position. A newer one stays. */
  forgetRead({ id, upToOrder }: { id: string; upToOrder: number }): Promise<void> {
    return this.database.change(async (changes) => {
      const reads = changes.objectStore('reads');
      // If 8 is confirmed after `markRead` has stored 12, the 12 stays and is still listed as
      // unconfirmed.
      if ((await reads.get(id)) === upToOrder) void reads.delete(id);
    });
  }
}

/**
 * Must match the fields and order of the `byPlace` index, since places serve as its range bounds.
 * The id separates conversations of the same time.
 */
const toPlace = ({ newness, id }: ConversationRow): ConversationPlace => [newness, id];
