import { Lock } from '#/data/lock';
import type { ValueNotifier } from '#/services/notifier';
import type { ActivityRepository } from './ActivityRepository';
import type { LocalActivityRecord, RecordingEvent } from './localActivity';

const retryMs = 2000;

/**
 * Writes the changes of one workout in order. Batches changes that come during a write, and retries after a failure.
 */
export class WorkoutWriter {
  private readonly lock = new Lock();
  private activity: LocalActivityRecord | undefined;
  private events: RecordingEvent[] = [];
  private retry: ReturnType<typeof setTimeout> | undefined;
  private isClosed = false;

  constructor(
    private readonly repository: ActivityRepository,
    /** True while writing fails. */
    private readonly isFailing: ValueNotifier<boolean>,
  ) {}

  /** Adds an event to the next write. */
  add(event: RecordingEvent): void {
    this.events.push(event);
  }

  /** Writes in the background. */
  write(activity: LocalActivityRecord, ...events: readonly RecordingEvent[]): void {
    this.activity = activity;
    this.events.push(...events);
    void this.flush().catch((error) => console.debug('workout not written yet:', error));
  }

  /** Rejects if an event can't be stored. */
  flush(): Promise<void> {
    return this.lock.run(() => this.writeWaiting());
  }

  /** Marks the workout as finished. After a failure, it is still unfinished. */
  finish(activity: LocalActivityRecord, stop: RecordingEvent): Promise<void> {
    return this.lock.run(async () => {
      await this.writeWaiting();
      await this.repository.saveProgress(activity, [...this.events, stop]);
      this.close();
    });
  }

  discard(activityId: string): Promise<void> {
    return this.lock.run(async () => {
      await this.repository.deleteLocalActivity(activityId);
      this.close();
    });
  }

  /** Stops all later writes, which would restore a finished or deleted workout. */
  private close(): void {
    this.isClosed = true;
    clearTimeout(this.retry);
    this.isFailing.setValue(false);
  }

  private async writeWaiting(): Promise<void> {
    const { activity, events } = this;
    if (!activity || this.isClosed) return;
    clearTimeout(this.retry);
    this.activity = undefined;
    this.events = [];
    try {
      await this.repository.saveProgress(activity, events);
      this.isFailing.setValue(false);
    } catch (error) {
      this.activity ??= activity;
      this.events = [...events, ...this.events];
      this.isFailing.setValue(true);
      this.retry = setTimeout(() => void this.flush().catch(() => {}), retryMs);
      throw error;
    }
  }
}
