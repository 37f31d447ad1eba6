import type { ValueNotifier } from '#/services/notifier';
import type { ActivityRepository } from '../store/ActivityRepository';
import type { LocalActivityRecord, RecordingEvent } from '../store/localActivity';
import { forgetWorkoutLog, WorkoutLog } from '../store/WorkoutLog';
import { WorkoutWriter } from '../store/WorkoutWriter';
import { beginMetrics, type MetricsChange, updateMetrics, type WorkoutMetrics } from './metrics';

/** The workout that runs: its figures, and what of it is on the phone. */
export class RecordedWorkout {
  private metrics: WorkoutMetrics;
  private readonly writer: WorkoutWriter;
  private readonly log: WorkoutLog;

  constructor(
    repository: ActivityRepository,
    activity: LocalActivityRecord,
    private readonly shown: ValueNotifier<LocalActivityRecord | undefined>,
    isFailing: ValueNotifier<boolean>,
  ) {
    this.metrics = beginMetrics(activity);
    this.writer = new WorkoutWriter(repository, isFailing);
    this.log = new WorkoutLog(activity);
    shown.setValue(activity);
  }

  get activity(): LocalActivityRecord {
    return this.metrics.activity;
  }

  /** Written with the next second: each write costs the battery. */
  update(change: MetricsChange): void {
    const before = this.activity;
    this.metrics = updateMetrics(this.metrics, change);
    if (this.activity === before) return;
    if (change.type === 'time') this.writer.write(this.activity);
    else this.log.writeActivity(this.activity);
    this.shown.setValue(this.activity);
  }

  note(event: RecordingEvent): void {
    if (event.type === 'changeLocation') {
      this.log.writePosition(event.point);
      this.writer.add(event);
    } else {
      this.log.writeStatus(event.type);
      this.writer.write(this.activity, event);
    }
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

  /** Leaves nothing. */
  async discard(): Promise<void> {
    await this.writer.discard(this.activity.id);
    forgetWorkoutLog(this.activity.id);
  }
}
