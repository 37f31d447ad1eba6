import { Lock } from '#/data/lock';
import type { ValueNotifier } from '#/services/notifier';
import type { ActivityRepository } from './ActivityRepository';
import type { LocalActivityRecord, RecordingEvent } from './localActivity';

const retryMs = 2000;

/**
 * Writes one workout, each change after the one before. What comes while a write runs is written with
 * the next one, and what fails is kept and tried again.
 */
export class WorkoutWriter {
  private readonly lock = new Lock();
  private activity: LocalActivityRecord | undefined;
  private events: RecordingEvent[] = [];
  private retry: ReturnType<typeof setTimeout> | undefined;
  private isClosed = false;

  constructor(
    private readonly repository: ActivityRepository,
    /** True while the phone doesn't take what it should keep. */
    private readonly isFailing: ValueNotifier<boolean>,
  ) {}

  /** Goes along with the next write. */
  add(event: RecordingEvent): void {
    this.events.push(event);
  }

  /** Nobody needs to wait for it. */
  write(activity: LocalActivityRecord, ...events: readonly RecordingEvent[]): void {
    this.activity = activity;
    this.events.push(...events);
    void this.flush().catch((error) => console.debug('workout not written yet:', error));
  }

  /** Fails when something that has happened isn't on the disk. */
  flush(): Promise<void> {
    return this.lock.run(() => this.writeWaiting());
  }

  /** After a failure the workout is as unfinished as before. */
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

  /** No late write brings back what is finished or deleted. */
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
