import type { DBSchema, IDBPDatabase } from 'idb';
import { openAtLeast } from '#/platform/storage/openAtLeast';
import {
  deleteSealedDatabase,
  nameSealedDatabase,
  type Sealer,
  type SealingKeys,
  takeSealer,
} from '#/platform/storage/sealing';

/** A downloaded route. */
export interface RouteDetailOB {
  routeId: string;
  /** The time of the download, in milliseconds. */
  time: number;
  /** JSON, written by `messageToProtoJson`. */
  routeDetailJson: string;
  /** The JSON of the track, as text. */
  trackJson: string;
  /** Empty when nobody is named. */
  creator: string;
  routeContributors: string[];
  /** The cities whose maps were downloaded with it. Undefined without maps, and in older downloads. */
  cityCodes?: string[] | undefined;
}

/** `sealed` holds the encrypted part of a row. The other fields are open, since rows are found by them. */
interface Schema extends DBSchema, SealingKeys {
  routes: { key: string; value: { routeId: string; time: number; sealed: Uint8Array } };
  activities: { key: string; value: ActivityOB; indexes: { syncStatus: string } };
  /** The events of workouts, in the order of writing. */
  events: { key: number; value: EventsOB; indexes: { activityId: string } };
}

/** A workout that was recorded on this phone. */
export interface ActivityOB {
  uuid: string;
  syncStatus: string;
  /** Set when the backend has the workout. */
  backendId?: string;
  sealed: Uint8Array;
}

/** Events of a workout that were written together. */
export interface EventsOB {
  activityId: string;
  sealed: Uint8Array;
}

/** Schema migrations, one for each version. Only add at the end: a phone may come from any earlier version. */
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

/** The write is on the disk when the transaction ends. */
export const strict = { durability: 'strict' } as const;

/** On some phones IndexedDB never answers. */
const openTimeoutMs = 4000;

/** The offline data of one user. */
export interface LocalDatabase extends Sealer {
  rows: IDBPDatabase<Schema>;
}

const opened = new Map<string, Promise<LocalDatabase>>();
const endedUserIds = new Set<string>();

const nameOf = (userId: string) => `peltra local ${userId}`;

/**
 * Each user has their own database. The caller passes the user id, so that work which outlasts a log-out still writes
 * into the right one.
 */
export async function openUserObjectStore(userId: string): Promise<LocalDatabase> {
  if (endedUserIds.has(userId)) throw new Error('the account has ended');
  const known = opened.get(userId);
  if (known) return known;
  const opening = openWithTimeout(userId);
  opened.set(userId, opening);
  // Forget a failed opening, so that the next call retries.
  opening.catch(() => opened.delete(userId));
  return opening;
}

/** For a deleted account. Work that still runs for it can't create the database again. */
export function deleteUserObjectStore(userId: string): Promise<void> {
  endedUserIds.add(userId);
  return deleteSealedDatabase(nameOf(userId));
}

function openWithTimeout(userId: string): Promise<LocalDatabase> {
  let timer: ReturnType<typeof setTimeout>;
  const limit = new Promise<never>((_, reject) => {
    const error = new Error('the local database does not open');
    timer = setTimeout(() => reject(error), openTimeoutMs);
  });
  return Promise.race([open(userId), limit]).finally(() => clearTimeout(timer));
}

async function open(userId: string): Promise<LocalDatabase> {
  const name = await nameSealedDatabase(nameOf(userId));
  const rows = await openAtLeast<Schema>(name, versions.length, {
    upgrade(database, oldVersion) {
      for (const renew of versions.slice(oldVersion)) renew(database);
    },
    // Close the database, so that another tab can upgrade it without waiting for this one.
    blocking(_current, _wanted, event) {
      (event.target as IDBDatabase).close();
      opened.delete(userId);
    },
    terminated: () => opened.delete(userId),
  });
  return { rows, ...(await takeSealer(rows)) };
}
