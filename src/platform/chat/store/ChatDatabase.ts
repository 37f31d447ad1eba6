import type { DBSchema, IDBPDatabase, IDBPTransaction, StoreNames } from 'idb';
import { generateUuid } from '../../random/generateUuid';
import { openAtLeast } from '../../storage/openAtLeast';
import {
  deleteSealedDatabase,
  nameSealedDatabase,
  type Sealer,
  type SealingKeys,
  takeSealer,
} from '../../storage/sealing';

/*
 * The cache of one user's chats. Texts and names are encrypted. Ids, numbers and times are not, since indexes need
 * them, nor are the files of pending messages.
 */

interface Schema extends DBSchema, SealingKeys {
  account: { key: 'account'; value: Account };
  conversations: {
    key: string;
    value: ConversationRow;
    indexes: { byPlace: ConversationPlace };
  };
  messages: {
    key: [conversationId: string, newness: number];
    value: MessageRow;
    indexes: { byMsgID: string };
  };
  /** Ids of conversations that are cached back to their first message. */
  wholePasts: { key: string; value: true };
  /** Pending messages. The name stays as it was first stored. */
  letters: {
    key: number;
    value: PendingRow;
    indexes: { byId: string; byPlace: [conversationId: string, place: number, number: number] };
  };
  /** Read positions that the service hasn't confirmed yet. */
  reads: { key: string; value: number };
  /** Local notes, and cached answers about groups. */
  facts: { key: string; value: Uint8Array };
}

export interface Account {
  /** The id of this browser at the service. */
  device: string;
  /** The log and the number of the last stored event. */
  log: string;
  seq: number;
  /** Grows with each deletion. An answer to an older request would bring deleted data back, so it is dropped. */
  forgottenCount: number;
  totalUnreadCount?: number;
  /** How much of the service's list of conversations is cached. */
  listed?: { nextSeq: string; isFinished: boolean; last?: ConversationPlace };
}

/** Sorts by negative time: the newest comes first. */
export type ConversationPlace = [newness: number, id: string];

export interface ConversationRow {
  id: string;
  newness: number;
  unreadCount: number;
  lastOrder: number;
  lastMessage?: MessageRow;
  sealed: Uint8Array;
}

export interface MessageRow {
  conversationId: string;
  /** The negative order: the newest comes first. */
  newness: number;
  msgID: string;
  sealed: Uint8Array;
}

/** A message that the service hasn't accepted. */
export interface PendingRow {
  /** Messages are sent in this order. */
  number?: number;
  id: string;
  conversationId: string;
  /** The order of the message before it. Infinite while the message waits to be sent. */
  place: number;
  time: number;
  sealed: Uint8Array;
  files: { [name in keyof PendingFiles]: Blob | FileBytes };
}

/** Safari can't store a `Blob` in private tabs. */
export interface FileBytes {
  bytes: ArrayBuffer;
  type: string;
}

/** The keys are the fields of the content that get the URLs. */
export type PendingFiles = { url?: Blob; snapshotUrl?: Blob };

export type Changes = IDBPTransaction<Schema, StoreNames<Schema>[], 'readwrite'>;

export const nameChatDatabase = (appId: number, userId: string) => `peltra_chat_${appId}_${userId}`;

/** For a deleted account. After a log-out, pending messages stay for the next log-in. */
export const deleteChatDatabase = (appId: number, userId: string): Promise<void> =>
  deleteSealedDatabase(nameChatDatabase(appId, userId));

/** The write is on the disk when the transaction ends. */
export const strict = { durability: 'strict' } as const;

/** On some phones IndexedDB never answers. */
const openTimeoutMs = 4000;

/** The browser has deleted the database: the user cleared its data, or the phone is full. */
export class LostStoreError extends Error {}

export class ChatDatabase {
  private opened: Promise<IDBPDatabase<Schema>> | undefined;
  private sealer!: Sealer;
  private isClosed = false;
  private hasAccount = false;

  private constructor(private readonly name: string) {}

  static async open(name: string): Promise<ChatDatabase> {
    const chat = new ChatDatabase(await nameSealedDatabase(name));
    chat.sealer = await takeSealer(await chat.takeInTime());
    await chat.change(async (changes) => {
      if (await changes.objectStore('account').get('account')) return;
      writeAccount(changes, { device: generateUuid(), log: '', seq: 0, forgottenCount: 0 });
    });
    chat.hasAccount = true;
    return chat;
  }

  /** Refuses all later changes. */
  async closeAfter(lastChange: () => Promise<void>): Promise<void> {
    const changed = lastChange();
    this.isClosed = true;
    try {
      await changed;
    } finally {
      (await this.opened)?.close();
    }
  }

  private async takeInTime(): Promise<IDBPDatabase<Schema>> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const limit = new Promise<never>((_, reject) => {
      const error = new Error('the chat database does not open');
      timer = setTimeout(() => reject(error), openTimeoutMs);
    });
    return Promise.race([this.take(), limit]).finally(() => clearTimeout(timer));
  }

  async take(): Promise<IDBPDatabase<Schema>> {
    if (this.isClosed) throw new Error('the person has left');
    this.opened ??= this.openUnlessLost().catch((error) => {
      this.opened = undefined;
      throw error;
    });
    return this.opened;
  }

  /** A new empty database has a new key: don't go on with values that were encrypted with the old one. */
  private async openUnlessLost(): Promise<IDBPDatabase<Schema>> {
    const database = await this.openDatabase();
    if (!this.hasAccount || (await database.count('account')) > 0) return database;
    database.close();
    throw new LostStoreError('the chat database was dropped');
  }

  private openDatabase(): Promise<IDBPDatabase<Schema>> {
    const forget = () => {
      this.opened = undefined;
    };
    return openAtLeast<Schema>(this.name, 1, {
      upgrade(created) {
        created.createObjectStore('keys');
        created.createObjectStore('account');
        created
          .createObjectStore('conversations', { keyPath: 'id' })
          .createIndex('byPlace', ['newness', 'id']);
        created
          .createObjectStore('messages', { keyPath: ['conversationId', 'newness'] })
          .createIndex('byMsgID', 'msgID');
        created.createObjectStore('wholePasts');
        const letters = created.createObjectStore('letters', {
          keyPath: 'number',
          autoIncrement: true,
        });
        letters.createIndex('byId', 'id');
        letters.createIndex('byPlace', ['conversationId', 'place', 'number']);
        created.createObjectStore('reads');
        created.createObjectStore('facts');
      },
      // Make room for a newer version in another tab. A deletion waits until this tab has closed the database.
      blocking(_current, wanted, event) {
        if (wanted === null) return;
        (event.target as IDBDatabase).close();
        forget();
      },
      terminated: forget,
    });
  }

  /** One transaction over all stores. `apply` may await nothing but the database. */
  async change<T>(
    apply: (changes: Changes) => Promise<T>,
    options?: IDBTransactionOptions,
  ): Promise<T> {
    const database = await this.take();
    const changes = database.transaction([...database.objectStoreNames], 'readwrite', options);
    const [result] = await Promise.all([apply(changes), changes.done]);
    return result;
  }

  readonly seal: Sealer['seal'] = (place, value) => this.sealer.seal(place, value);

  readonly unseal = <T>(place: string, sealed: Uint8Array) => this.sealer.unseal<T>(place, sealed);

  async readAccount(): Promise<Account> {
    const account = await (await this.take()).get('account', 'account');
    if (!account) throw new Error('the chat database is empty');
    return account;
  }

  async readFact<T>(key: string): Promise<T | undefined> {
    const sealed = await (await this.take()).get('facts', key);
    return sealed && this.unseal<T>(key, sealed);
  }

  async keepFact(key: string, value: unknown): Promise<void> {
    const sealed = await this.seal(key, value);
    await (await this.take()).put('facts', sealed, key);
  }
}

export async function readAccount(changes: Changes): Promise<Account> {
  const account = await changes.objectStore('account').get('account');
  if (!account) throw new Error('the chat database is empty');
  return account;
}

export function writeAccount(changes: Changes, account: Account): void {
  void changes.objectStore('account').put(account, 'account');
}
