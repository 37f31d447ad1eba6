import type { WebSocket } from 'ws';
import type { ChatHello, ChatWelcome } from '#/platform/chat/chatProtocol';
import type { ChatResult } from '#/platform/chat/chatTypes';
import type { Mishap } from '../misbehaviour.ts';
import type { WorldDatabase } from '../world/index.ts';
import { type EventLog, eventLogsOf } from './eventLogs.ts';
import { findRefusal } from './proof.ts';
import { personIdOf } from './sides.ts';

interface LineConditions {
  /** Converts an answer to JSON with URLs for this phone. */
  toText(answer: unknown): string;
  findMishap(): Mishap;
}

/** The WebSocket of one phone, which receives chat events. */
export class ChatLink {
  /** Undefined before the phone has sent it. */
  hello?: ChatHello;
  private log?: EventLog;
  private sentSeq = 0;
  private stopFollowing = () => {};
  /** Received while the link was silenced by a test. */
  private held: string[] = [];
  /** Keeps the frames in their order. */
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
    // An error is followed by "close", which is handled.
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

  /** Call when the link may work again. */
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

  /** The session may have ended, or another device may have taken over. */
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

/** Undefined for anything but an object: an error here would end the whole sandbox. */
function parse(text: string): object | undefined {
  try {
    const value: unknown = JSON.parse(text);
    return value instanceof Object ? value : undefined;
  } catch {
    return undefined;
  }
}

const waitUntil = (time: number): Promise<void> | undefined =>
  time > Date.now() ? new Promise((resolve) => setTimeout(resolve, time - Date.now())) : undefined;
