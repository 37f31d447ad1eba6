import { WebSocket } from 'ws';
import type {
  ChatEvent,
  ChatEventFrame,
  ChatQuestions,
  ChatWelcome,
} from '#/platform/chat/chatProtocol';
import type { ChatResult } from '#/platform/chat/chatTypes';
import { AuthService } from '#/proto/gen/peltra/auth_pb';
import { clientOf, logIn } from '../testClient.ts';

/** A chat client for tests: calls, and a link that receives events. */
export async function openTestPhone(url: string, cellphone: string, device = cellphone) {
  const { sessionId } = await logIn(url, cellphone);
  const { imUserId, userSig } = await clientOf(url, AuthService, sessionId).callLoginIm();
  const proof = { userId: imUserId, signature: userSig, device };

  async function ask<Name extends keyof ChatQuestions>(
    name: Name,
    request: ChatQuestions[Name]['request'],
  ): Promise<ChatResult<ChatQuestions[Name]['data']>> {
    const body = JSON.stringify({ ...proof, request });
    return (await fetch(`${url}/im/${name}`, { method: 'POST', body })).json();
  }

  return {
    sessionId,
    proof,
    userId: imUserId,
    ask,
    write: (id: string, conversationId: string, text: string) =>
      ask('send', { id, conversationId, content: { kind: 'txt', text } }),
    /** Opens a link that continues after the last event. */
    listen: (last = { log: '', seq: 0 }) => new TestLink(url, { ...proof, ...last }),
  };
}

type Frame = ChatWelcome | ChatEventFrame | ChatResult | { pong: 1 };

/** Queues received frames until a test reads them. */
class TestLink {
  readonly socket: WebSocket;
  private readonly frames: Frame[] = [];
  private wake = () => {};
  private isClosed = false;

  constructor(url: string, hello: object) {
    this.socket = new WebSocket(`${url.replace('http', 'ws')}/im/events`);
    this.socket.on('open', () => this.socket.send(JSON.stringify(hello)));
    this.socket.on('message', (data) => {
      this.frames.push(JSON.parse(String(data)));
      this.wake();
    });
    this.socket.on('error', () => {});
    this.socket.on('close', () => {
      this.isClosed = true;
      this.wake();
    });
  }

  /** Returns the next frame. Undefined when the link has ended. */
  async hear(): Promise<Frame | undefined> {
    while (this.frames.length === 0 && !this.isClosed) {
      await new Promise<void>((resolve) => {
        this.wake = resolve;
      });
    }
    return this.frames.shift();
  }

  /** Skips all frames before an event of this kind. */
  async hearOf<Kind extends ChatEvent['kind']>(kind: Kind): Promise<ChatEvent & { kind: Kind }> {
    for (;;) {
      const frame = await this.hear();
      if (!frame) throw new Error(`The link ended before a "${kind}"`);
      if ('event' in frame && frame.event.kind === kind) {
        return frame.event as ChatEvent & { kind: Kind };
      }
    }
  }
}
