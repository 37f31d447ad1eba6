import {
  appendFileSync,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';

export interface StoredRecord {
  id: string;
}

/** All records of one kind. */
export class Collection<T extends StoredRecord> {
  private readonly records = new Map<string, T>();

  constructor(
    initial: readonly T[],
    private readonly write: (id: string, record: T | null) => void,
  ) {
    for (const record of initial) this.records.set(record.id, record);
  }

  get(id: string): T | undefined {
    return this.records.get(id);
  }

  find(matches: (record: T) => boolean): T | undefined {
    for (const record of this.records.values()) if (matches(record)) return record;
    return undefined;
  }

  filter(matches: (record: T) => boolean): T[] {
    const found = [];
    for (const record of this.records.values()) if (matches(record)) found.push(record);
    return found;
  }

  all(): T[] {
    return [...this.records.values()];
  }

  /** Replaces the whole record. Changes to a record object itself are not stored. */
  put(record: T): T {
    this.write(record.id, record);
    this.records.set(record.id, record);
    return record;
  }

  remove(id: string): void {
    if (!this.records.has(id)) return;
    this.write(id, null);
    this.records.delete(id);
  }

  /** Applies an entry of the journal, without writing it again. */
  restore(id: string, record: T | null): void {
    if (record) this.records.set(id, record);
    else this.records.delete(id);
  }
}

export type Database<World extends Record<keyof World, readonly StoredRecord[]>> = {
  readonly [Kind in keyof World]: Collection<World[Kind][number]>;
};

/** A database without write access. */
export type ReadonlyDatabase<World extends Record<keyof World, readonly StoredRecord[]>> = {
  readonly [Kind in keyof World]: Omit<Database<World>[Kind], 'put' | 'remove' | 'restore'>;
};

interface JournalEntry {
  kind: string;
  id: string;
  record: StoredRecord | null;
}

const startKind = 'starts';

/**
 * Opens the database: the initial world plus the changes in a journal, which gets one line for each change. A killed
 * process loses at most the line that it was writing. The journal also has the times of all starts, from which the world
 * is created.
 */
export function openDatabase<World extends Record<keyof World, readonly StoredRecord[]>>(
  folder: string,
  createWorld: (...starts: [number, ...number[]]) => World,
  now = Date.now(),
): Database<World> {
  mkdirSync(folder, { recursive: true });
  const journal = join(folder, 'journal.jsonl');
  const entries = compactEntries(readJournal(journal));
  const starts = entries.filter(({ kind }) => kind === startKind).map(({ id }) => Number(id));
  const id = String(now);
  writeWhole(journal, [...entries, { kind: startKind, id, record: { id } }]);
  const [firstStart = now, ...laterStarts] = [...starts, now];
  const world = createWorld(firstStart, ...laterStarts);

  const collections: Record<string, Collection<StoredRecord>> = {};
  for (const [kind, initial] of Object.entries<readonly StoredRecord[]>(world)) {
    collections[kind] = new Collection(initial, (id, record) =>
      appendFileSync(journal, toLine({ kind, id, record })),
    );
  }
  for (const { kind, id, record } of entries) collections[kind]?.restore(id, record);
  return collections as unknown as Database<World>;
}

export function deleteDatabase(folder: string): void {
  rmSync(folder, { recursive: true, force: true });
}

const toLine = (entry: JournalEntry) => `${JSON.stringify(entry)}\n`;

function readJournal(file: string): JournalEntry[] {
  if (!existsSync(file)) return [];
  const lines = readFileSync(file, 'utf8').split('\n');
  // A last line without a line break was cut off while it was written.
  return lines.slice(0, -1).flatMap((line) => {
    try {
      return [JSON.parse(line) as JournalEntry];
    } catch {
      console.warn(`Skipped an unreadable line of ${file}`);
      return [];
    }
  });
}

function compactEntries(entries: readonly JournalEntry[]): JournalEntry[] {
  const latest = new Map<string, JournalEntry>();
  for (const entry of entries) latest.set(`${entry.kind} ${entry.id}`, entry);
  return [...latest.values()];
}

function writeWhole(file: string, entries: readonly JournalEntry[]): void {
  writeFileSync(`${file}.new`, entries.map(toLine).join(''));
  renameSync(`${file}.new`, file);
}
