import { randomUUID } from 'node:crypto';
import type { ChatEvent, ChatEventFrame } from '#/platform/chat/chatProtocol';

const maxLogLength = 3000;

/** What has happened to one person's conversations, numbered without a gap. */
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

  /** Whether all that came after `seq` is still here. */
  reachesBackTo(seq: number): boolean {
    const first = this.frames[0]?.seq ?? 1;
    return seq >= first - 1 && seq <= this.lastSeq;
  }

  listAfter(seq: number): ChatEventFrame[] {
    const first = this.frames[0]?.seq ?? 1;
    return this.frames.slice(seq + 1 - first);
  }

  /** Calls at every new event until the function that it answers is called. */
  follow(read: () => void): () => void {
    this.readers.add(read);
    return () => this.readers.delete(read);
  }
}

/** They end with the process: a phone that comes back meets another log and asks for its lists anew. */
class EventLogs {
  private readonly logs = new Map<string, EventLog>();

  open(personId: string): EventLog {
    const log = this.logs.get(personId) ?? new EventLog();
    this.logs.set(personId, log);
    return log;
  }

  /** Nobody asks for the log of somebody who has never been here. */
  find(personId: string): EventLog | undefined {
    return this.logs.get(personId);
  }
}

const allLogs = new WeakMap<object, EventLogs>();

/** Those that belong to a world: whatever changes its chats tells them, whoever follows them reads. */
export function eventLogsOf(db: object): EventLogs {
  const logs = allLogs.get(db) ?? new EventLogs();
  allLogs.set(db, logs);
  return logs;
}
