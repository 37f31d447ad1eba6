import type { WorldDatabase } from './world/index.ts';
import type { Person } from './world/people.ts';

/** A refusal that the person is told about: `message` is for them, `code` for the app. */
export class ApiError extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** Who calls, and what a method may use to answer. */
export interface Call {
  database: WorldDatabase;
  /** Empty before the log-in. */
  token: string;
  /** The club that the person acts for; empty for none. */
  clubId: string;
  /** Refuses the call of somebody who is not logged in. */
  readonly person: Person;
  /** Turns the path of a picture into an address that the app can open. */
  link(path: string): string;
  /** The content of a file that somebody has sent. */
  readUpload(id: string): Promise<Buffer>;
}

export function sessionExpired(): ApiError {
  return new ApiError(401, 'SESSION_EXPIRED', '登录已过期，请重新登录');
}
