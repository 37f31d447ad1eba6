import { randomUUID } from 'node:crypto';
import type { ChatEvent, ChatEventFrame } from '#/platform/chat/chatProtocol';

const maxLogLength = 3000;

/** The chat events of one person, numbered without gaps. */
export class EventLog {
  readonly name = randomUUID();
  private frames: ChatEventFrame[] = [];
  private readonly readers = new Set<() => void>();

  get lastSeq(): number {
    return this.frames.at(-1)?.seq ?? 0;
  }

  append(event: ChatEvent): void {
    this.frames.push({ seq: this.lastSeq + 1, event });
    if (this.frames.length > maxLogLength) this.frames.splice(0, maxLogLength / 2);
    for (const read of [...this.readers]) read();
  }

  /** Whether the log still has all events after `seq`. */
  reachesBackTo(seq: number): boolean {
    const first = this.frames[0]?.seq ?? 1;
    return seq >= first - 1 && seq <= this.lastSeq;
  }

  listAfter(seq: number): ChatEventFrame[] {
    const first = this.frames[0]?.seq ?? 1;
    return this.frames.slice(seq + 1 - first);
  }

  /** Calls `read` after each new event. Returns a function that stops this. */
  follow(read: () => void): () => void {
    this.readers.add(read);
    return () => this.readers.delete(read);
  }
}

/** Logs are only in memory. After a restart phones find another log, and load their lists again. */
class EventLogs {
  private readonly logs = new Map<string, EventLog>();

  open(personId: string): EventLog {
    const log = this.logs.get(personId) ?? new EventLog();
    this.logs.set(personId, log);
    return log;
  }

  /** Undefined for a person who has never connected. */
  find(personId: string): EventLog | undefined {
    return this.logs.get(personId);
  }
}

const allLogs = new WeakMap<object, EventLogs>();

/** One instance for each database. */
export function eventLogsOf(db: object): EventLogs {
  const logs = allLogs.get(db) ?? new EventLogs();
  allLogs.set(db, logs);
  return logs;
}
