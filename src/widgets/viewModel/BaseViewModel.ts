export type Disposable = (() => void) | { dispose(): void };

/**
 * The state of a page and its actions. A view reads the fields and calls the actions. An action changes fields and then
 * calls `notify()`. The constructor must only store its arguments: React may create a model for a page that never
 * shows. Start loads and subscriptions in `onStart`.
 */
export class BaseViewModel {
  isDisposed = false;
  private readonly listeners = new Set<() => void>();
  private readonly disposables: Disposable[] = [];
  private runningSubmissions = 0;
  private version = 0;
  private isNotifying = false;

  /** Called once, after the first render of the page that owns the model. */
  onStart(): void {}

  /** Disposes the given object together with the model. */
  track<T extends Disposable>(disposable: T): T {
    if (this.isDisposed) disposeOf(disposable);
    else this.disposables.push(disposable);
    return disposable;
  }

  /** Renders the views again in a later task, once for all changes of the current one. */
  notify(): void {
    if (this.isDisposed || this.isNotifying) return;
    this.isNotifying = true;
    setTimeout(() => {
      this.isNotifying = false;
      if (this.isDisposed) return;
      this.version++;
      for (const listener of [...this.listeners]) listener();
    });
  }

  /** True while a request runs that can't be taken back. Pass it to `useUnsavedGuard`. */
  get isSubmitting(): boolean {
    return this.runningSubmissions > 0;
  }

  /** Sets `isSubmitting` until the request ends. Don't include uploads: the user may still give them up. */
  protected async whileSubmitting<Answer>(request: Promise<Answer>): Promise<Answer> {
    this.runningSubmissions += 1;
    this.notify();
    try {
      return await request;
    } finally {
      this.runningSubmissions -= 1;
      this.notify();
    }
  }

  dispose(): void {
    if (this.isDisposed) return;
    this.isDisposed = true;
    this.listeners.clear();
    for (const disposable of this.disposables.splice(0).reverse()) disposeOf(disposable);
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    if (!this.isDisposed) this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** Changes with every notification, so that React notices a missed one. */
  readonly getVersion = (): number => this.version;
}

function disposeOf(disposable: Disposable): void {
  if (typeof disposable === 'function') disposable();
  else disposable.dispose();
}
