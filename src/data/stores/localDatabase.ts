import { type DBSchema, type IDBPDatabase, openDB } from 'idb';
import {
  deleteSealedDatabase,
  nameSealedDatabase,
  type Sealer,
  type SealingKeys,
  takeSealer,
} from '#/platform/storage/sealing';

/** A route as it was downloaded. */
export interface RouteDetailOB {
  routeId: string;
  /** Of the download, in milliseconds. */
  time: number;
  /** Messages are stored as `messageToProtoJson` writes them. */
  routeDetailJson: string;
  /** Text as well. */
  trackJson: string;
  /** Empty when nobody is named. */
  creator: string;
  routeContributors: string[];
}

/** Rows are found by what lies open in them; all else lies sealed. */
interface Schema extends DBSchema, SealingKeys {
  routes: { key: string; value: { routeId: string; time: number; sealed: Uint8Array } };
  /** Workouts. */
  activities: { key: string; value: ActivityOB; indexes: { syncStatus: string } };
  /** What happened during them, in the order of writing. */
  events: { key: number; value: EventsOB; indexes: { activityId: string } };
}

/** A workout that was recorded on this phone. */
export interface ActivityOB {
  uuid: string;
  syncStatus: string;
  /** What the backend calls it, since it has it. */
  backendId?: string;
  sealed: Uint8Array;
}

/** Some events of a workout that were written together. */
export interface EventsOB {
  activityId: string;
  sealed: Uint8Array;
}

/**
 * What is added gets the next number: a phone comes from any version before, and goes through all that
 * follow.
 */
const versions: ((database: IDBPDatabase<Schema>) => void)[] = [
  (database) => {
    database.createObjectStore('keys');
    database.createObjectStore('routes', { keyPath: 'routeId' });
  },
  (database) => {
    const activities = database.createObjectStore('activities', { keyPath: 'uuid' });
    activities.createIndex('syncStatus', 'syncStatus');
    const events = database.createObjectStore('events', { autoIncrement: true });
    events.createIndex('activityId', 'activityId');
  },
];

/** A finished write is on the disk, not on its way there. */
export const strict = { durability: 'strict' } as const;

/** Some phones never answer: whoever asks shall hear of it and may try again. */
const longestOpeningMs = 4000;

/** What one person keeps on this phone, to be there without a network. */
export interface LocalDatabase extends Sealer {
  rows: IDBPDatabase<Schema>;
}

const opened = new Map<string, Promise<LocalDatabase>>();
const endedUserIds = new Set<string>();

const nameOf = (userId: string) => `peltra local ${userId}`;

/**
 * Each person has a database of their own, and whoever asks names the person: work that goes on while
 * somebody else logs in can't end in theirs.
 */
export async function openUserObjectStore(userId: string): Promise<LocalDatabase> {
  if (endedUserIds.has(userId)) throw new Error('the account has ended');
  const known = opened.get(userId);
  if (known) return known;
  const opening = openInTime(userId);
  opened.set(userId, opening);
  // A failed opening is tried again with the next question.
  opening.catch(() => opened.delete(userId));
  return opening;
}

/** For an account that has ended. Work that is still running for it can't bring the database back. */
export function deleteUserObjectStore(userId: string): Promise<void> {
  endedUserIds.add(userId);
  return deleteSealedDatabase(nameOf(userId));
}

function openInTime(userId: string): Promise<LocalDatabase> {
  let timer: ReturnType<typeof setTimeout>;
  const limit = new Promise<never>((_, reject) => {
    const error = new Error('the local database does not open');
    timer = setTimeout(() => reject(error), longestOpeningMs);
  });
  return Promise.race([open(userId), limit]).finally(() => clearTimeout(timer));
}

async function open(userId: string): Promise<LocalDatabase> {
  const name = await nameSealedDatabase(nameOf(userId));
  const rows = await openRows(userId, name, versions.length).catch((error) => {
    // A newer app in another tab has renewed it, and this one still has something to keep.
    if (error.name === 'VersionError') return openRows(userId, name);
    throw error;
  });
  return { rows, ...(await takeSealer(rows)) };
}

function openRows(userId: string, name: string, version?: number): Promise<IDBPDatabase<Schema>> {
  return openDB<Schema>(name, version, {
    upgrade(database, oldVersion) {
      for (const renew of versions.slice(oldVersion)) renew(database);
    },
    // A newer version in another tab must not wait for this one to be closed.
    blocking(_current, _wanted, event) {
      (event.target as IDBDatabase).close();
      opened.delete(userId);
    },
    terminated: () => opened.delete(userId),
  });
}
