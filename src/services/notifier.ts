type Listener = () => void;

/** Calls its listeners in the order in which they were added. */
export class Notifier {
  private readonly listeners = new Set<Listener>();

  /** Returns the function that removes the listener. */
  add(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  }

  /** An error in one listener doesn't stop the others. */
  fire(): void {
    for (const listener of [...this.listeners]) {
      try {
        listener();
      } catch (error) {
        console.error(error);
      }
    }
  }
}

/** The read-only side of a `ValueNotifier`. */
export type ValueReader<T> = Pick<ValueNotifier<T>, 'getValue' | 'subscribe'>;

/** An observable value. Views read it with `useValue`. */
export class ValueNotifier<T> {
  private readonly changes = new Notifier();

  constructor(private current: T) {}

  readonly getValue = (): T => this.current;
  readonly subscribe = (listener: Listener): (() => void) => this.changes.add(listener);

  setValue(value: T): void {
    if (Object.is(value, this.current)) return;
    this.current = value;
    this.changes.fire();
  }
}
