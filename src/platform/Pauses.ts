const shortestMs = 250;
const longestMs = 10_000;

/** Pauses before another try. They grow, and end at once when the line may be back. */
export class Pauses {
  private readonly sleepers = new Set<() => void>();

  take(tries: number): Promise<void> {
    const ms = Math.min(longestMs, shortestMs * 2 ** tries);
    return new Promise((resolve) => {
      const wake = () => {
        clearTimeout(timer);
        this.sleepers.delete(wake);
        resolve();
      };
      // Phones that lost the service at the same moment don't all come back at the same one.
      const timer = setTimeout(wake, ms * (0.5 + Math.random() / 2));
      this.sleepers.add(wake);
    });
  }

  end(): void {
    for (const wake of [...this.sleepers]) wake();
  }
}
