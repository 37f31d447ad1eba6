export type Disposable = (() => void) | { dispose(): void };

/**
 * The state of a page and its actions. A view reads the fields and calls the actions; an action
 * changes fields and then calls `notify()`.
 *
 * The constructor only takes arguments: React may build a model for a page that never shows. Loads
 * and subscriptions begin in `onStart`.
 */
export class BaseViewModel {
  isDisposed = false;
  private readonly listeners = new Set<() => void>();
  private readonly disposables: Disposable[] = [];
  private version = 0;
  private isNotifying = false;

  /** Runs once, when the page that owns the model has first been drawn. */
  onStart(): void {}

  /** What is tracked ends with the model. */
  track<T extends Disposable>(disposable: T): T {
    if (this.isDisposed) disposeOf(disposable);
    else this.disposables.push(disposable);
    return disposable;
  }

  /** Draws the views anew in a later turn, once for all changes of this one. */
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

  /** Counts the notifications, so that React can tell whether it has missed one. */
  readonly getVersion = (): number => this.version;
}

function disposeOf(disposable: Disposable): void {
  if (typeof disposable === 'function') disposable();
  else disposable.dispose();
}
