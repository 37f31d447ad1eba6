import { useEffect, useSyncExternalStore } from 'react';
import { Notifier } from '#/services/notifier';

/**
 * What the backend said about each id, kept for every card that shows it. A failure is not kept: the
 * next card asks again.
 */
export class AnswerCache<Answer> {
  private answers = new Map<string, Answer>();
  private asked = new Map<string, Promise<Answer | undefined>>();
  private readonly changes = new Notifier();

  constructor(private readonly ask: (id: string) => Promise<Answer>) {}

  readonly subscribe = (listener: () => void) => this.changes.add(listener);
  readonly peek = (id: string): Answer | undefined => this.answers.get(id);
  /** Another object whenever something is to be asked for again. */
  readonly getRound = (): object => this.asked;

  /** Never fails. */
  get(id: string): Promise<Answer | undefined> {
    const running = this.asked.get(id);
    if (running) return running;
    const isNewest = () => this.asked.get(id) === answer;
    const answer = this.ask(id).then(
      (received) => {
        if (!isNewest()) return received;
        this.answers.set(id, received);
        this.changes.fire();
        return received;
      },
      () => {
        if (isNewest()) this.asked.delete(id);
        return undefined;
      },
    );
    this.asked.set(id, answer);
    return answer;
  }

  /** Everything is asked for again; what is on the screen stays there until then. */
  refresh(): void {
    this.asked = new Map();
    this.changes.fire();
  }

  /** As `refresh`, for the one id whose answer has changed. */
  forget(id: string): void {
    this.asked = new Map(this.asked);
    this.asked.delete(id);
    this.changes.fire();
  }

  /** Answers still on their way are dropped. */
  clear(): void {
    this.answers = new Map();
    this.refresh();
  }
}

/** The answer for the id, once it is here. An empty id asks for nothing. */
export function useAnswerOf<Answer>(cache: AnswerCache<Answer>, id: string): Answer | undefined {
  const round = useSyncExternalStore(cache.subscribe, cache.getRound);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new round asks again
  useEffect(() => {
    if (id) void cache.get(id);
  }, [cache, id, round]);
  return useSyncExternalStore(cache.subscribe, () => cache.peek(id));
}
