export type RefreshIndicatorMode =
  'drag' | 'armed' | 'snap' | 'refresh' | 'done' | 'canceled' | 'error';

export interface RefreshIndicatorEvent {
  /** Undefined while there is no pull and no refresh. */
  mode: RefreshIndicatorMode | undefined;
  /** The current or target offset of the content, in pixels. */
  value: number;
}

const maxDistance = 160;
/** Releasing the pull from this distance on starts a refresh. */
export const armedDistance = (140 * 2) / 3;
const refreshingDistance = 100;
/** The duration of the content's own motion. Must match the transition in the styles. */
const motionMs = 250;

/** The state machine of pull-to-refresh, without the view. */
export class RefreshIndicator {
  private event: RefreshIndicatorEvent = { mode: undefined, value: 0 };
  private readonly listeners = new Set<(event: RefreshIndicatorEvent) => void>();
  private pendingRefresh: Promise<void> | undefined;
  private closing: ReturnType<typeof setTimeout> | undefined;

  /** `refresh` fails by returning `false` or by throwing. */
  constructor(private readonly refresh: () => unknown) {}

  get isPulling(): boolean {
    return this.event.mode === 'drag' || this.event.mode === 'armed';
  }

  subscribe(listener: (event: RefreshIndicatorEvent) => void): () => void {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  }

  startPull(): void {
    if (!this.event.mode) this.publish('drag', 0);
  }

  pullTo(distance: number): void {
    if (!this.isPulling) return;
    const value = Math.min(Math.max(distance, 0), maxDistance);
    const isArmed = this.event.mode === 'armed' || value >= armedDistance;
    this.publish(isArmed ? 'armed' : 'drag', value);
  }

  release(): void {
    if (this.event.mode === 'armed') this.trigger();
    else this.cancelPull();
  }

  cancelPull(): void {
    if (this.isPulling) this.close('canceled');
  }

  /** Refreshes without a pull. Joins a refresh that is already running. */
  trigger(): Promise<void> {
    this.pendingRefresh ??= this.settleAndRefresh();
    return this.pendingRefresh;
  }

  /** Hides the indicator when the user scrolls on. The refresh continues. */
  giveWay(): void {
    if (this.event.mode === 'refresh' && this.event.value > 0) this.publish('refresh', 0);
  }

  private async settleAndRefresh(): Promise<void> {
    clearTimeout(this.closing);
    this.publish('snap', refreshingDistance);
    await new Promise((resolve) => setTimeout(resolve, motionMs));
    this.publish('refresh', refreshingDistance);
    const hasSucceeded = await this.runRefresh();
    this.pendingRefresh = undefined;
    if (!hasSucceeded) this.publish('error', this.event.value);
    this.close(hasSucceeded ? 'done' : 'canceled');
  }

  private async runRefresh(): Promise<boolean> {
    try {
      return (await this.refresh()) !== false;
    } catch (error) {
      console.warn('a refresh failed:', error);
      return false;
    }
  }

  private close(mode: 'done' | 'canceled'): void {
    this.publish(mode, 0);
    this.closing = setTimeout(() => this.publish(undefined, 0), motionMs);
  }

  private publish(mode: RefreshIndicatorMode | undefined, value: number): void {
    this.event = { mode, value };
    for (const listener of this.listeners) listener(this.event);
  }
}
