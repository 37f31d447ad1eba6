export type RefreshIndicatorMode =
  'drag' | 'armed' | 'snap' | 'refresh' | 'done' | 'canceled' | 'error';

export interface RefreshIndicatorEvent {
  /** None while nobody pulls and nothing refreshes. */
  mode: RefreshIndicatorMode | undefined;
  /** How far down the content stands, or is on its way to, in pixels. */
  value: number;
}

const maxDistance = 160;
/** From here on, letting go refreshes. */
export const armedDistance = (140 * 2) / 3;
const refreshingDistance = 100;
/** How long the content takes to move by itself; the styles move it for as long. */
const motionMs = 250;

/** The course of one pull, from the first touch to the new data, without its looks. */
export class RefreshIndicator {
  private event: RefreshIndicatorEvent = { mode: undefined, value: 0 };
  private readonly listeners = new Set<(event: RefreshIndicatorEvent) => void>();
  private pendingRefresh: Promise<void> | undefined;
  private closing: ReturnType<typeof setTimeout> | undefined;

  /** A refresh that answers `false` or throws has failed. */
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

  /** Refreshes as if pulled; during a refresh, waits for that one. */
  trigger(): Promise<void> {
    this.pendingRefresh ??= this.settleAndRefresh();
    return this.pendingRefresh;
  }

  /** The refresh goes on out of sight, for who scrolls on meanwhile. */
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
