import { ApiError } from './call.ts';

/**
 * What a test wants to go wrong, for one method or, without a name, for all calls and uploads. The
 * chat's questions are called `im/send` and so on, its links `im/events`, and all of it `im`; the links
 * of the map are `mqtt`.
 */
export interface Mishap {
  method?: string;
  /** Milliseconds before anything is answered. */
  delay?: number;
  /** The connection breaks without an answer. */
  unreachable?: boolean;
  /** The connection breaks in the middle of a large file, or before the chat's answer has come. */
  breaksOff?: boolean;
  /** Links stand, but nothing comes through; in chats it comes afterwards. */
  isSilent?: boolean;
  /** Answers this status, with `code` and `msg`. Without it these are a refusal of the chat. */
  status?: number;
  code?: string;
  msg?: string;
  /** Answers bytes that are no message. */
  garbage?: boolean;
}

/** Ends the exchange without any answer. */
export class BrokenConnection extends Error {}

const garbage = new TextEncoder().encode('<html>502 Bad Gateway</html>');

export class Misbehaviour {
  private mishaps: Mishap[] = [];

  add(mishap: Mishap): void {
    this.mishaps.push(mishap);
  }

  reset(): void {
    this.mishaps = [];
  }

  /** Does what was asked for. Resolves with an answer that takes the place of the real one, if any. */
  async strike(method: string): Promise<Uint8Array | undefined> {
    const { delay, unreachable, status, code, msg, garbage: isGarbage } = this.find(method);
    if (delay) await new Promise((resolve) => setTimeout(resolve, delay));
    if (unreachable) throw new BrokenConnection();
    if (status) throw new ApiError(status, code ?? 'MISHAP', msg ?? '服务开小差了，请稍后再试');
    return isGarbage ? garbage : undefined;
  }

  find(method: string): Mishap {
    return Object.assign(
      {},
      ...this.mishaps.filter(
        (mishap) => !mishap.method || `${method}/`.startsWith(`${mishap.method}/`),
      ),
    );
  }
}
