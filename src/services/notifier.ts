type Listener = () => void;

/** Tells its listeners, in the order they were added, that something happened. */
export class Notifier {
  private readonly listeners = new Set<Listener>();

  /** Returns the way to stop listening. */
  add(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  }

  /** One listener's failure never keeps the others from hearing. */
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

/** For those who watch a value and don't set it. */
export type ValueReader<T> = Pick<ValueNotifier<T>, 'getValue' | 'subscribe'>;

/** A value that can be watched: in a view by `useValue`. */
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
