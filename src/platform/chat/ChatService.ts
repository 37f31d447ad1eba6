import type { RetryBackoff } from '../RetryBackoff';
import { chatCode, kindOfChatCode } from './chatCodes';
import type { ChatProof, ChatQuestion, ChatQuestions } from './chatProtocol';
import type { ChatResult } from './chatTypes';

const answerTimeoutMs = 8000;
/** The slowest usable upload. Larger files get a longer timeout. */
const minBytesPerMs = 8;

const payloadTooLarge = 413;

/** The HTTP calls of one user. A refusal is returned as a result, never thrown. */
export class ChatService {
  /** Empty before the log-in. */
  signature = '';

  constructor(
    private readonly url: string,
    private readonly person: Omit<ChatProof, 'signature'>,
    private readonly backoff: RetryBackoff,
  ) {}

  get proof(): ChatProof {
    return { ...this.person, signature: this.signature };
  }

  ask<Name extends keyof ChatQuestions>(
    name: Name,
    request: ChatQuestions[Name]['request'],
  ): Promise<ChatResult<ChatQuestions[Name]['data']>> {
    const question: ChatQuestion<Name> = { ...this.proof, request };
    const headers = { 'Content-Type': 'application/json' };
    return this.post(name, { body: JSON.stringify(question), headers }, answerTimeoutMs);
  }

  /** Returns the URL of the file. */
  upload(file: Blob): Promise<ChatResult<string>> {
    const { userId, device, signature } = this.proof;
    const headers = {
      'Content-Type': file.type || 'application/octet-stream',
      'X-Chat-User': userId,
      'X-Chat-Device': device,
      'X-Chat-Signature': signature,
    };
    return this.post('media', { body: file, headers }, answerTimeoutMs + file.size / minBytesPerMs);
  }

  /** Retries until the service can be reached, or until `isOver`. */
  async insist<Data>(
    ask: () => Promise<ChatResult<Data>>,
    isOver: () => boolean,
  ): Promise<ChatResult<Data>> {
    for (let tries = 0; ; tries++) {
      const answer = await ask();
      if (kindOfChatCode(answer.code) !== 'unreachable') return answer;
      await this.backoff.wait(tries);
      if (isOver()) return answer;
    }
  }

  private async post<Data>(
    name: string,
    request: RequestInit,
    timeoutMs: number,
  ): Promise<ChatResult<Data>> {
    if (!this.signature) return { code: chatCode.notLoggedIn, description: '用户没有登录IM' };
    try {
      const signal = AbortSignal.timeout(Math.ceil(timeoutMs));
      const response = await fetch(this.url + name, { ...request, method: 'POST', signal });
      if (response.ok) return (await response.json()) as ChatResult<Data>;
      // A retry can't help.
      if (response.status === payloadTooLarge)
        return { code: payloadTooLarge, description: '文件太大' };
    } catch (error) {
      // Log the name only: the message of a parse error may quote what people have written.
      console.debug('chat service out of reach:', name, (error as Error).name);
    }
    return unreachable;
  }
}

const unreachable = { code: chatCode.unreachable, description: '网络不给力，请稍后重试' };
