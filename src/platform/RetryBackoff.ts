const minDelayMs = 250;
const maxDelayMs = 10_000;

/** Exponential backoff between retries, with jitter. `retryNow` ends all waits: the connection may be back. */
export class RetryBackoff {
  private readonly sleepers = new Set<() => void>();

  wait(tries: number): Promise<void> {
    const ms = Math.min(maxDelayMs, minDelayMs * 2 ** tries);
    return new Promise((resolve) => {
      const wake = () => {
        clearTimeout(timer);
        this.sleepers.delete(wake);
        resolve();
      };
      // Jitter: phones that lost the service together must not all retry together.
      const timer = setTimeout(wake, ms * (0.5 + Math.random() / 2));
      this.sleepers.add(wake);
    });
  }

  retryNow(): void {
    for (const wake of [...this.sleepers]) wake();
  }
}
