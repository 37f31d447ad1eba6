import {
  type DBSchema,
  type IDBPDatabase,
  type IDBPTransaction,
  openDB,
  type StoreNames,
} from 'idb';
import { generateUuid } from '../../random/generateUuid';
import {
  deleteSealedDatabase,
  nameSealedDatabase,
  type Sealer,
  type SealingKeys,
  takeSealer,
} from '../../storage/sealing';

/*
 * What the phone knows of one person's chats. Whatever people wrote lies sealed; ids, numbers and times
 * lie open, since lists are found and sorted by them. Files that wait are the browser's own.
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
  /** Conversations whose first message is kept too. */
  wholePasts: { key: string; value: true };
  letters: {
    key: number;
    value: LetterRow;
    indexes: { byId: string; byPlace: [conversationId: string, place: number, number: number] };
  };
  /** How far conversations were read here, until the service knows. */
  reads: { key: string; value: number };
  /** Notes, and what was learnt about people and groups. */
  facts: { key: string; value: Uint8Array };
}

export interface Account {
  /** What the service knows this browser by. */
  device: string;
  /** The last event that is stored, and the log that it was in. */
  log: string;
  seq: number;
  /** Grows when something is forgotten: answers to older questions would bring it back. */
  forgottenCount: number;
  totalUnreadCount?: number;
  /** How far down the service's list of conversations is kept. */
  listed?: { nextSeq: string; isFinished: boolean; last?: ConversationPlace };
}

/** The negative time goes first, so that the newest does. */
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
  /** The negative order: the newest goes first. */
  newness: number;
  msgID: string;
  sealed: Uint8Array;
}

/** A message that was written here and that the service hasn't accepted. */
export interface LetterRow {
  /** They go in the order of their numbers. */
  number?: number;
  id: string;
  conversationId: string;
  /** The order of the message that it stands after: infinite while it waits. */
  place: number;
  time: number;
  sealed: Uint8Array;
  files: { [name in keyof LetterFiles]: Blob | FileBytes };
}

/** Private tabs of Safari refuse to store a `Blob`. */
export interface FileBytes {
  bytes: ArrayBuffer;
  type: string;
}

/** By the name of the address that they get in the content. */
export type LetterFiles = { url?: Blob; snapshotUrl?: Blob };

export type Changes = IDBPTransaction<Schema, StoreNames<Schema>[], 'readwrite'>;

export const nameChatDatabase = (appId: number, userId: string) => `peltra_chat_${appId}_${userId}`;

/** For an account that has ended: messages that wait would stay for its next log-in. */
export const deleteChatDatabase = (appId: number, userId: string): Promise<void> =>
  deleteSealedDatabase(nameChatDatabase(appId, userId));

/** A finished write is on the disk, not on its way there. */
export const strict = { durability: 'strict' } as const;

/** Some phones never answer: whoever asks shall hear of it and may try again. */
const longestOpeningMs = 4000;

/** The browser has dropped all that it kept, as it may when the person clears it or the phone is full. */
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

  /** Nothing gets in any more after this. */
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
      timer = setTimeout(() => reject(error), longestOpeningMs);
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

  /** What the old key has sealed must not get among what the next one seals. */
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
    return openDB<Schema>(this.name, 1, {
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
      // A newer version in another tab must not wait for this one to be closed; a deletion must.
      blocking(_current, wanted, event) {
        if (wanted === null) return;
        (event.target as IDBDatabase).close();
        forget();
      },
      terminated: forget,
    });
  }

  /** All that `apply` writes is stored, or nothing of it. It may wait for the database alone. */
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
