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

/** The workouts that one person has recorded on this phone. */
export class ActivityRepository {
  constructor(readonly userId: string) {}

  /** A new one, which is stored already. */
  async createLocalActivity(now = new Date()): Promise<LocalActivityRecord> {
    const activity = createActivityRecord(generateUuid(), now);
    await this.saveProgress(activity, []);
    return activity;
  }

  /** The figures and what has happened since the last time are stored together or not at all. */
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

  /** The newest one that was never ended, whatever the reason. */
  async findLatestUnfinishedActivity(): Promise<LocalActivityRecord | undefined> {
    return (await this.listUnsent()).find(({ finished }) => !finished);
  }

  /** Those that the backend doesn't know yet, the newest first. */
  async listUnsyncedLocalActivities(): Promise<LocalActivityRecord[]> {
    return (await this.listUnsent()).filter(({ finished }) => finished);
  }

  /** As they followed each other. */
  async listEvents(id: string): Promise<RecordingEvent[]> {
    const database = await this.open();
    const rows = await database.rows.getAllFromIndex('events', 'activityId', id);
    const events = await Promise.all(rows.map((row) => readEvents(database, row)));
    return events.flat();
  }

  /** For one that nobody goes on with. It has ended when the last thing happened. */
  async finishLocalActivity(activity: LocalActivityRecord): Promise<void> {
    const { time = activity.beginTime } = (await this.listEvents(activity.id)).at(-1) ?? {};
    await this.saveProgress({ ...activity, finished: true }, [{ type: 'stop', time }]);
  }

  /** Leaves nothing of the workout. */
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

  /** The backend has it: lists show the backend's from now on. */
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

  /** Anew for each question: a database that another tab has renewed is closed here. */
  private open(): Promise<LocalDatabase> {
    return openUserObjectStore(this.userId);
  }
}

const placeOf = (id: string) => `activities\n${id}`;
const placeOfEvents = (id: string) => `events\n${id}`;

/** JSON knows no dates. */
type Stored<T> = T extends Date
  ? string
  : T extends object
    ? { [Key in keyof T]: Stored<T[Key]> }
    : T;

/** What can't be read, though it should, must not hide the others. */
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
