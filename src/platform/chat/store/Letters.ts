/*
 * Keeps messages written here in the `letters` store until the service accepts them, their content
 * sealed. A letter's `place` carries its state: infinite while it waits, and the order of the
 * message it stands behind once refused. `add` and `renew` queue letters, `findNext` picks the one
 * to send, and `accept` or `refuse` ends the wait. Content is sealed before a change begins and
 * unsealed after it, while reads and the writes that depend on them share one change.
 */
import type { WireMessage } from '../chatProtocol';
import type { MessageContent } from '../chatTypes';
import {
  type Changes,
  type ChatDatabase,
  type FileBytes,
  type LetterFiles,
  type LetterRow,
  strict,
} from './ChatDatabase';
import { findNewestOrder, type KeptMessages, keepAcceptedMessage } from './KeptMessages';

/** A message that was written here and that the service hasn't accepted: it waits, or was refused. */
export type Letter = Omit<LetterRow, 'sealed' | 'files'> & {
  content: MessageContent;
  files: LetterFiles;
};

/**
 * IndexedDB takes infinity as a key and sorts it after every finite number, so waiting letters
 * come behind the refused ones of their conversation.
 */
const last = Number.POSITIVE_INFINITY;

export const isWaiting = ({ place }: Pick<Letter, 'place'>) => place === last;

export class Letters {
  constructor(
    private readonly database: ChatDatabase,
    private readonly messages: KeptMessages,
  ) {}

  private readonly unseal = async ({ sealed, files, ...letter }: LetterRow): Promise<Letter> => ({
    ...letter,
    files: toBlobs(files),
    content: await this.database.unseal<MessageContent>(letter.id, sealed),
  });

  /** Settles once the messages would survive the end of the app. All of them do, or none. */
  async add(letters: readonly Omit<Letter, 'place'>[]): Promise<void> {
    const rows = await Promise.all(
      letters.map(async ({ content, ...letter }) => {
        // An IndexedDB transaction ends when it has no request left to wait for, so the sealing is
        // done before the change begins.
        const sealed = await this.database.seal(letter.id, content);
        return { ...letter, sealed, place: last };
      }),
    );
    const addAll = (added: readonly LetterRow[]) =>
      this.database.change(async (changes) => {
        // One after the other, so that the numbers the store gives out follow the order of
        // `letters`.
        for (const row of added) await addLast(changes, row);
      }, strict);
    try {
      await addAll(rows);
    } catch (error) {
      // Only a set with a file under `url` gets a second try, with bytes in place of Blobs. Other
      // errors go to the caller.
      if (!rows.some(({ files }) => files.url)) throw error;
      const toStorable = async (row: (typeof rows)[number]) => ({
        ...row,
        files: await toBytes(row.files),
      });
      await addAll(await Promise.all(rows.map(toStorable)));
    }
  }

  /** A refused one waits again, as the last one. */
  async renew(id: string, time: number): Promise<Letter | undefined> {
    const row = await this.database.change(async (changes) => {
      const letters = changes.objectStore('letters');
      const old = await letters.index('byId').get(id);
      // One that waits already keeps its time and its turn.
      if (!old || isWaiting(old)) return old;
      // Without its old number the row gets a new one from the store, as a fresh letter does.
      // Given numbers start at 1, so the default of 0 matches no row.
      const { number = 0, ...letter } = old;
      void letters.delete(number);
      const renewed = { ...letter, time, place: last };
      await addLast(changes, renewed);
      return renewed;
    }, strict);
    return row && this.unseal(row);
  }

  /** What waits longest in a conversation. */
  async findNext(conversationId: string): Promise<Letter | undefined> {
    // In a key an array sorts after numbers and strings, so `[]` closes the range above the longer
    // keys that begin with this conversation and `last`.
    const range = IDBKeyRange.bound([conversationId, last], [conversationId, last, []]);
    const row = await (await this.database.take()).getFromIndex('letters', 'byPlace', range);
    return row && this.unseal(row);
  }

  /** Those that stand before this message of a conversation. The last one first. */
  async list(conversationId: string, beforeOrder: number): Promise<Letter[]> {
    // On the first page `[]` lets in waiting letters, whose place is infinite. Otherwise the open
    // end leaves out `beforeOrder` itself: with 41, a letter refused behind message 40 is listed,
    // and one behind 41 isn't.
    const end = beforeOrder === last ? [] : beforeOrder;
    const range = IDBKeyRange.bound([conversationId], [conversationId, end], false, true);
    const rows = await (await this.database.take()).getAllFromIndex('letters', 'byPlace', range);
    return Promise.all(rows.reverse().map(this.unseal));
  }

  /** The one that stands at the end of a conversation, after its last message. */
  async findLast(conversationId: string, lastOrder: number): Promise<Letter | undefined> {
    const range = IDBKeyRange.bound([conversationId, lastOrder], [conversationId, []]);
    const { store } = (await this.database.take()).transaction('letters');
    // Read backwards, a waiting letter is met before a refused one, whatever the order the latter
    // stands behind.
    const cursor = await store.index('byPlace').openCursor(range, 'prev');
    return cursor ? this.unseal(cursor.value) : undefined;
  }

  async listConversationIds(): Promise<string[]> {
    const rows = await (await this.database.take()).getAll('letters');
    return [...new Set(rows.filter(isWaiting).map(({ conversationId }) => conversationId))];
  }

  /** What has been uploaded isn't sent a second time. */
  async keepContent(id: string, content: MessageContent): Promise<void> {
    const sealed = await this.database.seal(id, content);
    await this.database.change(async (changes) => {
      const letters = changes.objectStore('letters');
      const row = await letters.index('byId').get(id);
      // The row is read afresh, so a `place` that changed meanwhile stays. A letter that is gone
      // isn't brought back.
      if (row) void letters.put({ ...row, sealed });
    });
  }

  /** The event that tells of the message may have come before, or will come. */
  async accept(message: WireMessage): Promise<void> {
    const row = await this.messages.seal(message);
    const { conversationId, order, time } = message;
    await this.database.change(async (changes) => {
      await deleteLetter(changes, message.id);
      await keepAcceptedMessage(changes, row);
      const conversations = changes.objectStore('conversations');
      const conversation = await conversations.get(conversationId);
      // An event may have told of this message or a newer one: with `lastOrder` 61, an answer of
      // order 60 changes nothing here.
      if (!conversation || conversation.lastOrder >= order) return;
      const newest = { newness: -time, lastOrder: order, lastMessage: row };
      void conversations.put({ ...conversation, ...newest });
    });
  }

  /**
   * It keeps its place behind the message of `lastOrder` while others come after it. None when another tab has
   * heard it first.
   */
  async refuse(id: string, lastOrder = 0): Promise<Letter | undefined> {
    const row = await this.database.change(async (changes) => {
      const letters = changes.objectStore('letters');
      const waiting = await letters.index('byId').get(id);
      if (!waiting || !isWaiting(waiting)) return undefined;
      const newestOrder = await findNewestOrder(changes, waiting.conversationId);
      // Either side may know the newer order: with 60 stored and 58 passed in, the letter stands
      // at 60, and message 61 will come after it.
      const place = Math.max(newestOrder, lastOrder);
      const refused = { ...waiting, place };
      void letters.put(refused);
      return refused;
    });
    return row && this.unseal(row);
  }
}

async function toBytes(files: LetterFiles): Promise<LetterRow['files']> {
  const read = async ([name, file]: [string, Blob]): Promise<[string, FileBytes]> => [
    name,
    { bytes: await file.arrayBuffer(), type: file.type },
  ];
  return Object.fromEntries(await Promise.all(Object.entries(files).map(read)));
}

/**
 * Takes both forms, since `add` stores bytes only after Blobs have failed.
 */
function toBlobs(files: LetterRow['files']): LetterFiles {
  const entries = Object.entries(files).map(([name, file]) => [
    name,
    file instanceof Blob ? file : new Blob([file.bytes], { type: file.type }),
  ]);
  return Object.fromEntries(entries);
}

/** The conversation goes up with it. */
async function addLast(changes: Changes, letter: LetterRow): Promise<void> {
  void changes.objectStore('letters').add(letter);
  const conversations = changes.objectStore('conversations');
  const conversation = await conversations.get(letter.conversationId);
  if (conversation) void conversations.put({ ...conversation, newness: -letter.time });
}

export async function deleteLetter(changes: Changes, id: string): Promise<void> {
  const letters = changes.objectStore('letters');
  const number = await letters.index('byId').getKey(id);
  // `getKey` gives undefined for an unknown id. The store's own numbers start at 1, so none of
  // them is taken for that.
  if (number) void letters.delete(number);
}

/** Those of one conversation, or of all. */
export async function deleteRefusedLetters(changes: Changes, conversationId?: string) {
  const letters = changes.objectStore('letters');
  for (let at = await letters.openCursor(); at; at = await at.continue()) {
    const isMeant = !conversationId || at.value.conversationId === conversationId;
    // Waiting letters stay, as they are still to be sent.
    if (isMeant && !isWaiting(at.value)) void at.delete();
  }
}
