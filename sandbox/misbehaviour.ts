import { ApiError } from './call.ts';

/**
 * A fault that a test asks for. Without `method` it applies to all calls and uploads. The chat's calls are named
 * `im/send` and so on, its live link `im/events`, and all of the chat `im`. The live link of the map is `mqtt`.
 */
export interface Mishap {
  method?: string;
  /** Milliseconds before each answer. */
  delay?: number;
  /** The connection breaks without an answer. */
  unreachable?: boolean;
  /** Breaks the connection in the middle of a large file, or before the answer of the chat. */
  breaksOff?: boolean;
  /** Live links stay open but transfer nothing. Those of the chat catch up afterwards. */
  isSilent?: boolean;
  /** Answers with this status, `code` and `msg`. Without a status, the chat refuses with `code` and `msg`. */
  status?: number;
  code?: string;
  msg?: string;
  /** Answers with bytes that can't be decoded. */
  garbage?: boolean;
}

/** Closes the connection without an answer. */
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

  /** Applies the fault. Returns a replacement for the answer, if the fault has one. */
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
