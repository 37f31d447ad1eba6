import type { TrackPoint } from '#/platform/location/trackPoint';

/** Of the rows that are finished: a workout that is still recorded is never sent. */
export type SyncStatus = 'unsynced' | 'synced';

/** One workout of this phone, as its figures stand. Each change makes a new one. */
export interface LocalActivityRecord {
  readonly id: string;
  readonly beginTime: Date;
  readonly finished: boolean;
  readonly syncStatus: SyncStatus;
  /** What the backend calls it, since it has it. */
  readonly backendId?: string | undefined;
  /** Milliseconds, without the pauses. */
  readonly duration: number;
  /** Thousandths of a kilocalorie. */
  readonly activeCalories: number;
  readonly totalDistanceMeter: number;
  /** Metres per second. */
  readonly maxSpeed: number;
  readonly avgSpeed: number;
  /** Climbed; what goes down doesn't count. */
  readonly totalElevationMeter: number;
  readonly totalStepCount: number;
}

/** What happened during a workout. After a `resume` a new stretch of the way begins. */
export type RecordingEvent =
  | { readonly type: 'start' | 'pause' | 'resume' | 'stop'; readonly time: Date }
  | { readonly type: 'changeLocation'; readonly time: Date; readonly point: TrackPoint };

export function createActivityRecord(id: string, beginTime: Date): LocalActivityRecord {
  return {
    id,
    beginTime,
    finished: false,
    syncStatus: 'unsynced',
    duration: 0,
    activeCalories: 0,
    totalDistanceMeter: 0,
    maxSpeed: 0,
    avgSpeed: 0,
    totalElevationMeter: 0,
    totalStepCount: 0,
  };
}
