/**
 * Runs one load and drops further calls while it runs, and until `waitMs` after its start. A dropped call returns
 * `undefined`. A call with another key is never dropped.
 */
export class RequestThrottle {
  private isBusy = false;
  private lastKey: unknown;

  constructor(private readonly waitMs = 3000) {}

  async runThrottled<T>(action: () => Promise<T>, key?: string): Promise<T | undefined> {
    if (this.lastKey !== undefined && key !== undefined && this.lastKey !== key) {
      this.resetThrottleBusy();
    }
    this.lastKey = key;
    if (this.isBusy) return undefined;

    this.isBusy = true;
    const start = performance.now();
    try {
      return await action();
    } finally {
      const rest = this.waitMs - (performance.now() - start);
      if (rest > 0) setTimeout(() => this.resetThrottleBusy(), rest);
      else this.resetThrottleBusy();
    }
  }

  resetThrottleBusy(): void {
    this.isBusy = false;
  }
}
