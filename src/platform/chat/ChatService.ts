import type { Pauses } from '../Pauses';
import { chatCode, kindOfChatCode } from './chatCodes';
import type { ChatProof, ChatQuestion, ChatQuestions } from './chatProtocol';
import type { ChatResult } from './chatTypes';

const longestAnswerMs = 8000;
/** A file gets the time that it takes on the slowest line that is still of use. */
const slowestBytesPerMs = 8;

const payloadTooLarge = 413;

/** The questions that one person's phone asks the service. Refusals are answers, nothing is thrown. */
export class ChatService {
  /** Empty until somebody logs in. */
  signature = '';

  constructor(
    private readonly url: string,
    private readonly person: Omit<ChatProof, 'signature'>,
    private readonly pauses: Pauses,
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
    return this.post(name, { body: JSON.stringify(question), headers }, longestAnswerMs);
  }

  /** Answers the file's address. */
  upload(file: Blob): Promise<ChatResult<string>> {
    const { userId, device, signature } = this.proof;
    const headers = {
      'Content-Type': file.type || 'application/octet-stream',
      'X-Chat-User': userId,
      'X-Chat-Device': device,
      'X-Chat-Signature': signature,
    };
    return this.post(
      'media',
      { body: file, headers },
      longestAnswerMs + file.size / slowestBytesPerMs,
    );
  }

  /** Asks again until the service can be reached, or `isOver`. */
  async insist<Data>(
    ask: () => Promise<ChatResult<Data>>,
    isOver: () => boolean,
  ): Promise<ChatResult<Data>> {
    for (let tries = 0; ; tries++) {
      const answer = await ask();
      if (kindOfChatCode(answer.code) !== 'noLine') return answer;
      await this.pauses.take(tries);
      if (isOver()) return answer;
    }
  }

  private async post<Data>(
    name: string,
    request: RequestInit,
    longestMs: number,
  ): Promise<ChatResult<Data>> {
    if (!this.signature) return { code: chatCode.notLoggedIn, description: '用户没有登录IM' };
    try {
      const signal = AbortSignal.timeout(Math.ceil(longestMs));
      const response = await fetch(this.url + name, { ...request, method: 'POST', signal });
      if (response.ok) return (await response.json()) as ChatResult<Data>;
      // No second try makes the file smaller.
      if (response.status === payloadTooLarge)
        return { code: payloadTooLarge, description: '文件太大' };
    } catch (error) {
      // The message of a broken answer may quote what people have written.
      console.debug('chat service out of reach:', name, (error as Error).name);
    }
    return unreachable;
  }
}

const unreachable = { code: chatCode.unreachable, description: '网络不给力，请稍后重试' };
