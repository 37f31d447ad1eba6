import {
  type ActivityOB,
  type EventsOB,
  type LocalDatabase,
  openUserObjectStore,
  strict,
} from '#/data/stores/localDatabase';
import { generateUuid } from '#/platform/random/generateUuid';
import {
  createActivityRecord,
  type LocalActivityRecord,
  type RecordingEvent,
  type SyncStatus,
} from './localActivity';

/** The workouts of one user that are stored on this phone. */
export class ActivityRepository {
  constructor(readonly userId: string) {}

  /** Creates and stores a workout. */
  async createLocalActivity(now = new Date()): Promise<LocalActivityRecord> {
    const activity = createActivityRecord(generateUuid(), now);
    await this.saveProgress(activity, []);
    return activity;
  }

  /** Stores the figures and the new events in one transaction. */
  async saveProgress(
    activity: LocalActivityRecord,
    events: readonly RecordingEvent[],
  ): Promise<void> {
    const database = await this.open();
    const { id, syncStatus } = activity;
    const row = { uuid: id, syncStatus, sealed: await database.seal(placeOf(id), activity) };
    const happened = events.length > 0 && {
      activityId: id,
      sealed: await database.seal(placeOfEvents(id), events),
    };
    const changes = database.rows.transaction(['activities', 'events'], 'readwrite', strict);
    await Promise.all([
      changes.objectStore('activities').put(row),
      happened && changes.objectStore('events').add(happened),
      changes.done,
    ]);
  }

  async findLocalActivity(id: string): Promise<LocalActivityRecord | undefined> {
    const database = await this.open();
    const row = await database.rows.get('activities', id);
    return row && readActivity(database, row);
  }

  /** The latest workout without an end. */
  async findLatestUnfinishedActivity(): Promise<LocalActivityRecord | undefined> {
    return (await this.listUnsent()).find(({ finished }) => !finished);
  }

  /** Finished workouts that aren't uploaded, newest first. */
  async listUnsyncedLocalActivities(): Promise<LocalActivityRecord[]> {
    return (await this.listUnsent()).filter(({ finished }) => finished);
  }

  /** In order of time. */
  async listEvents(id: string): Promise<RecordingEvent[]> {
    const database = await this.open();
    const rows = await database.rows.getAllFromIndex('events', 'activityId', id);
    const events = await Promise.all(rows.map((row) => readEvents(database, row)));
    return events.flat();
  }

  /** For an unfinished workout that isn't continued. Its end is the time of its last event. */
  async finishLocalActivity(activity: LocalActivityRecord): Promise<void> {
    const { time = activity.beginTime } = (await this.listEvents(activity.id)).at(-1) ?? {};
    await this.saveProgress({ ...activity, finished: true }, [{ type: 'stop', time }]);
  }

  /** Deletes the workout and its events. */
  async deleteLocalActivity(id: string): Promise<void> {
    const { rows } = await this.open();
    const changes = rows.transaction(['activities', 'events'], 'readwrite', strict);
    const events = changes.objectStore('events');
    const keys = await events.index('activityId').getAllKeys(id);
    await Promise.all([
      changes.objectStore('activities').delete(id),
      ...keys.map((key) => events.delete(key)),
      changes.done,
    ]);
  }

  /** After the upload, lists show the workout from the backend. */
  async markSynced(id: string, backendId: string): Promise<void> {
    const { rows } = await this.open();
    const changes = rows.transaction('activities', 'readwrite', strict);
    const row = await changes.store.get(id);
    const synced: SyncStatus = 'synced';
    await Promise.all([
      row && changes.store.put({ ...row, syncStatus: synced, backendId }),
      changes.done,
    ]);
  }

  private async listUnsent(): Promise<LocalActivityRecord[]> {
    const database = await this.open();
    const unsynced: SyncStatus = 'unsynced';
    const rows = await database.rows.getAllFromIndex('activities', 'syncStatus', unsynced);
    const activities = await Promise.all(rows.map((row) => readActivity(database, row)));
    return activities
      .flatMap((activity) => activity ?? [])
      .sort((one, other) => other.beginTime.getTime() - one.beginTime.getTime());
  }

  /** Call it for each access: an upgrade in another tab closes the database. */
  private open(): Promise<LocalDatabase> {
    return openUserObjectStore(this.userId);
  }
}

const placeOf = (id: string) => `activities\n${id}`;
const placeOfEvents = (id: string) => `events\n${id}`;

/** JSON has no dates: they are stored as text. */
type Stored<T> = T extends Date
  ? string
  : T extends object
    ? { [Key in keyof T]: Stored<T[Key]> }
    : T;

/** Undefined for an unreadable row, so that it doesn't hide the others. */
async function readActivity(
  { unseal }: LocalDatabase,
  { uuid, syncStatus, backendId, sealed }: ActivityOB,
): Promise<LocalActivityRecord | undefined> {
  try {
    const stored = await unseal<Stored<LocalActivityRecord>>(placeOf(uuid), sealed);
    const beginTime = new Date(stored.beginTime);
    return { ...stored, beginTime, syncStatus: syncStatus as SyncStatus, backendId };
  } catch (error) {
    console.debug('workout not readable:', uuid, error);
    return undefined;
  }
}

async function readEvents(
  { unseal }: LocalDatabase,
  { activityId, sealed }: EventsOB,
): Promise<RecordingEvent[]> {
  try {
    const stored = await unseal<Stored<RecordingEvent>[]>(placeOfEvents(activityId), sealed);
    return stored.map(reviveEvent);
  } catch (error) {
    console.debug('events not readable:', activityId, error);
    return [];
  }
}

function reviveEvent(event: Stored<RecordingEvent>): RecordingEvent {
  const time = new Date(event.time);
  if (event.type !== 'changeLocation') return { type: event.type, time };
  return { type: event.type, time, point: { ...event.point, time: new Date(event.point.time) } };
}
