import type { WebSocket } from 'ws';
import type { ChatHello, ChatWelcome } from '#/platform/chat/chatProtocol';
import type { ChatResult } from '#/platform/chat/chatTypes';
import type { Mishap } from '../misbehaviour.ts';
import type { WorldDatabase } from '../world/index.ts';
import { type EventLog, eventLogsOf } from './eventLogs.ts';
import { findRefusal } from './proof.ts';
import { personIdOf } from './sides.ts';

interface LineConditions {
  /** Writes an answer down for this phone. */
  toText(answer: unknown): string;
  findMishap(): Mishap;
}

/** One open line to a phone, over which it hears what happens. */
export class ChatLink {
  /** Who has said hello; nobody before. */
  hello?: ChatHello;
  private log?: EventLog;
  private sentSeq = 0;
  private stopFollowing = () => {};
  /** What has come while nothing gets through. */
  private held: string[] = [];
  /** All that is on its way to the phone, in its order. */
  private sending = Promise.resolve();

  constructor(
    private readonly socket: WebSocket,
    private readonly database: WorldDatabase,
    private readonly line: LineConditions,
  ) {
    socket.on('message', (data) => {
      if (this.line.findMishap().isSilent) this.held.push(String(data));
      else this.receive(String(data));
    });
    socket.on('close', () => this.stopFollowing());
    // A line that breaks is an everyday thing, and closes right after.
    socket.on('error', () => {});
  }

  refuse(reason: ChatResult): void {
    this.stopFollowing();
    this.send(reason);
    this.sending.then(() => this.socket.close());
  }

  cut(): void {
    this.socket.terminate();
  }

  /** Something may get through again. */
  resume(): void {
    if (this.line.findMishap().isSilent) return;
    for (const text of this.held.splice(0)) this.receive(text);
    this.sendNews();
  }

  private receive(text: string): void {
    const frame = parse(text);
    if (!frame) this.cut();
    else if ('ping' in frame) this.answerPing();
    else if (!this.hello) this.greet(frame as ChatHello);
  }

  private answerPing(): void {
    if (this.isStillWelcome()) this.send({ pong: 1 });
  }

  private greet(hello: ChatHello): void {
    this.hello = hello;
    if (!this.isStillWelcome()) return;
    const log = eventLogsOf(this.database).open(personIdOf(hello.userId));
    const isOutdated = hello.log !== log.name || !log.reachesBackTo(hello.seq);
    this.log = log;
    this.sentSeq = isOutdated ? log.lastSeq : hello.seq;
    const welcome: ChatWelcome = { log: log.name, seq: this.sentSeq, isOutdated };
    this.send(welcome);
    this.stopFollowing = log.follow(() => this.sendNews());
    this.sendNews();
  }

  private sendNews(): void {
    if (!this.log || this.line.findMishap().isSilent || !this.isStillWelcome()) return;
    for (const frame of this.log.listAfter(this.sentSeq)) {
      this.send(frame);
      this.sentSeq = frame.seq;
    }
  }

  /** The session may have ended, or another device taken over, since the last word. */
  private isStillWelcome(): boolean {
    const refusal = this.hello && findRefusal(this.database, this.hello);
    if (refusal) this.refuse(refusal);
    return !refusal;
  }

  private send(answer: unknown): void {
    const dueAt = Date.now() + (this.line.findMishap().delay ?? 0);
    this.sending = this.sending
      .then(() => waitUntil(dueAt))
      .then(() => this.socket.send(this.line.toText(answer)));
  }
}

function parse(text: string): object | undefined {
  try {
    return JSON.parse(text) as object;
  } catch {
    return undefined;
  }
}

const waitUntil = (time: number): Promise<void> | undefined =>
  time > Date.now() ? new Promise((resolve) => setTimeout(resolve, time - Date.now())) : undefined;
