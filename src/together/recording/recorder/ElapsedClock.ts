import { ValueNotifier } from '#/services/notifier';

const tickMs = 1000;

/**
 * The duration of a workout in milliseconds, without pauses. Measured by the phone's clock: timers are throttled in the
 * background, so ticks only trigger an update.
 */
export class ElapsedClock {
  readonly elapsed = new ValueNotifier(0);
  private lastLook = 0;
  private timer: ReturnType<typeof setInterval> | undefined;

  start(): void {
    if (this.timer !== undefined) return;
    this.lastLook = Date.now();
    this.timer = setInterval(() => this.look(), tickMs);
  }

  /** Keeps the elapsed time. */
  stop(): void {
    this.look();
    clearInterval(this.timer);
    this.timer = undefined;
  }

  reset(elapsed = 0): void {
    this.stop();
    this.elapsed.setValue(elapsed);
  }

  look(): void {
    if (this.timer === undefined) return;
    const now = Date.now();
    // The phone's clock may be set back.
    const passed = Math.max(0, now - this.lastLook);
    this.lastLook = now;
    this.elapsed.setValue(this.elapsed.getValue() + passed);
  }
}
