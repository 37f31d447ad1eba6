import type { TrackPoint } from '#/platform/location/trackPoint';
import type { ValueReader } from '#/services/notifier';
import type { RecordingStatus } from '../recorder/recordingStatus';
import type { LocalActivityRecord } from '../store/localActivity';

/** The read-only interface of the recorder for other features. */
export interface WorkoutWatch {
  readonly status: ValueReader<RecordingStatus>;
  /** Set from the countdown to the end, with the latest figures. */
  readonly currentActivity: ValueReader<LocalActivityRecord | undefined>;
  /** The latest accepted position. Empty at first (`isEmptyTrackPoint`). */
  readonly position: ValueReader<TrackPoint>;
}
