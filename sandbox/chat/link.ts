import type { WebSocket } from 'ws';
import type { ChatHello, ChatWelcome } from '#/platform/chat/chatProtocol';
import type { ChatResult } from '#/platform/chat/chatTypes';
import { personIdOf } from '../rules/chat.ts';
import type { WorldDatabase } from '../world/index.ts';
import { type EventLog, eventLogsOf } from './eventLogs.ts';
import { findRefusal } from './proof.ts';

/** One open line to a phone, over which it hears what happens. */
export class ChatLink {
  /** Who has said hello; nobody before. */
  hello?: ChatHello;
  private log?: EventLog;
  private sentSeq = 0;
  private stopFollowing = () => {};

  constructor(
    private readonly socket: WebSocket,
    private readonly database: WorldDatabase,
    /** Writes an answer down for this phone. */
    private readonly toText: (answer: unknown) => string,
  ) {
    socket.on('message', (data) => this.receive(String(data)));
    socket.on('close', () => this.stopFollowing());
    // A line that breaks is an everyday thing, and closes right after.
    socket.on('error', () => {});
  }

  refuse(reason: ChatResult): void {
    this.stopFollowing();
    this.send(reason);
    this.socket.close();
  }

  cut(): void {
    this.socket.terminate();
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
    if (!this.log || !this.isStillWelcome()) return;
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
    this.socket.send(this.toText(answer));
  }
}

function parse(text: string): object | undefined {
  try {
    return JSON.parse(text) as object;
  } catch {
    return undefined;
  }
}
