/** Sends values to its listeners and keeps the latest one. */
export class EventBroadcaster<T> {
  latestValue: T | undefined;
  private readonly listeners = new Set<(value: T) => void>();

  /** Returns the function that removes the listener. */
  listen(listener: (value: T) => void): () => void {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  }

  /** Resolves with the next value, or with undefined after the timeout. */
  waitForNext(timeoutMs: number): Promise<T | undefined> {
    return new Promise((resolve) => {
      const end = (value?: T) => {
        stop();
        clearTimeout(timer);
        resolve(value);
      };
      const stop = this.listen(end);
      const timer = setTimeout(end, timeoutMs);
    });
  }

  emit(value: T): void {
    this.latestValue = value;
    for (const listener of [...this.listeners]) {
      try {
        listener(value);
      } catch (error) {
        console.error(error);
      }
    }
  }
}
