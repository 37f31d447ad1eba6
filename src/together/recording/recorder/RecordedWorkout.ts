import type { TrackPoint } from '#/platform/location/trackPoint';
import type { ValueNotifier } from '#/services/notifier';
import type { ActivityRepository } from '../store/ActivityRepository';
import type { LocalActivityRecord, RecordingEvent } from '../store/localActivity';
import { forgetWorkoutLog, WorkoutLog } from '../store/WorkoutLog';
import { WorkoutWriter } from '../store/WorkoutWriter';
import { beginMetrics, type MetricsChange, updateMetrics, type WorkoutMetrics } from './metrics';

/** A little less than a second, since ticks are uneven. */
const writeEveryMs = 900;

/** The running workout: its figures, and writing it to the phone. */
export class RecordedWorkout {
  private metrics: WorkoutMetrics;
  private writtenDuration: number;
  private readonly writer: WorkoutWriter;
  private readonly log: WorkoutLog;

  constructor(
    repository: ActivityRepository,
    activity: LocalActivityRecord,
    private readonly shown: ValueNotifier<LocalActivityRecord | undefined>,
    isFailing: ValueNotifier<boolean>,
  ) {
    this.metrics = beginMetrics(activity);
    this.writtenDuration = activity.duration;
    this.writer = new WorkoutWriter(repository, isFailing);
    this.log = new WorkoutLog(activity);
    shown.setValue(activity);
  }

  get activity(): LocalActivityRecord {
    return this.metrics.activity;
  }

  /** Undefined at the start and after a pause, until a position is known. */
  get lastPoint(): TrackPoint | undefined {
    return this.metrics.previousPoint;
  }

  /** Writes a position at once, and other changes once a second, since each write costs battery. */
  update(change: MetricsChange): void {
    const before = this.activity;
    this.metrics = updateMetrics(this.metrics, change);
    const isDue = this.activity.duration - this.writtenDuration >= writeEveryMs;
    if (isDue || change.type === 'position') this.write();
    if (this.activity === before) return;
    if (change.type !== 'time') this.log.writeActivity(this.activity);
    this.shown.setValue(this.activity);
  }

  note(event: RecordingEvent): void {
    this.writer.add(event);
    if (event.type === 'changeLocation') {
      this.log.writePosition(event.point);
    } else {
      this.log.writeStatus(event.type);
      this.write();
    }
  }

  private write(): void {
    this.writtenDuration = this.activity.duration;
    this.writer.write(this.activity);
  }

  flush(): Promise<void> {
    return this.writer.flush();
  }

  async finish(): Promise<void> {
    await this.writer.finish(
      { ...this.activity, finished: true },
      { type: 'stop', time: new Date() },
    );
    this.log.end();
  }

  /** Deletes the workout. */
  async discard(): Promise<void> {
    await this.writer.discard(this.activity.id);
    forgetWorkoutLog(this.activity.id);
  }
}
