import type { TrackPoint } from '#/platform/location/trackPoint';

/** Only for finished workouts. */
export type SyncStatus = 'unsynced' | 'synced';

/** A workout on this phone. Immutable. */
export interface LocalActivityRecord {
  readonly id: string;
  readonly beginTime: Date;
  readonly finished: boolean;
  readonly syncStatus: SyncStatus;
  /** The id at the backend, after the upload. */
  readonly backendId?: string | undefined;
  /** Milliseconds, without pauses. */
  readonly duration: number;
  /** Thousandths of a kilocalorie. */
  readonly activeCalories: number;
  readonly totalDistanceMeter: number;
  /** Metres per second. */
  readonly maxSpeed: number;
  readonly avgSpeed: number;
  /** The total climb, in metres. */
  readonly totalElevationMeter: number;
  readonly totalStepCount: number;
}

/** An event of a workout. `resume` starts a new section of the track. */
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
