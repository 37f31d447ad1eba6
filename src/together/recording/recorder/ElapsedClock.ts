import { ValueNotifier } from '#/services/notifier';

const tickMs = 1000;

/**
 * How long a workout runs, in milliseconds, without its pauses. The ticks only tell; how much time has
 * passed the phone's clock knows, since ticks come rarely to a page out of sight.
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

  /** The time stays as it is. */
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
    // Somebody may set the clock back.
    const passed = Math.max(0, now - this.lastLook);
    this.lastLook = now;
    this.elapsed.setValue(this.elapsed.getValue() + passed);
  }
}
