import type { TrackPoint } from '#/platform/location/trackPoint';
import type { ValueReader } from '#/services/notifier';
import type { RecordingStatus } from '../recorder/recordingStatus';
import type { LocalActivityRecord } from '../store/localActivity';

/** What other rooms see of the recorder. */
export interface WorkoutWatch {
  readonly status: ValueReader<RecordingStatus>;
  /** With its newest figures, from the countdown to the end. */
  readonly currentActivity: ValueReader<LocalActivityRecord | undefined>;
  /** The newest one that is good enough; an empty one at first (`isEmptyTrackPoint`). */
  readonly position: ValueReader<TrackPoint>;
}
