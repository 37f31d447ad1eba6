import { useEffect, useSyncExternalStore } from 'react';
import { Notifier } from '#/services/notifier';

/** Caches the backend's answer for each id, for all cards that show it. Doesn't cache failures. */
export class AnswerCache<Answer> {
  private answers = new Map<string, Answer>();
  private asked = new Map<string, Promise<Answer | undefined>>();
  private readonly changes = new Notifier();

  constructor(private readonly ask: (id: string) => Promise<Answer>) {}

  readonly subscribe = (listener: () => void) => this.changes.add(listener);
  readonly peek = (id: string): Answer | undefined => this.answers.get(id);
  /** Changes its identity when something must be requested again. */
  readonly getRound = (): object => this.asked;

  /** Never rejects. Resolves with undefined after a failure. */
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

  /** Requests all answers again. The old ones stay visible until then. */
  refresh(): void {
    this.asked = new Map();
    this.changes.fire();
  }

  /** Like `refresh`, but for one id. */
  forget(id: string): void {
    this.asked = new Map(this.asked);
    this.asked.delete(id);
    this.changes.fire();
  }

  /** Also drops the answers of running requests. */
  clear(): void {
    this.answers = new Map();
    this.refresh();
  }
}

/** The cached answer for the id; undefined until it has arrived. An empty id requests nothing. */
export function useAnswerOf<Answer>(cache: AnswerCache<Answer>, id: string): Answer | undefined {
  const round = useSyncExternalStore(cache.subscribe, cache.getRound);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new round asks again
  useEffect(() => {
    if (id) void cache.get(id);
  }, [cache, id, round]);
  return useSyncExternalStore(cache.subscribe, () => cache.peek(id));
}
