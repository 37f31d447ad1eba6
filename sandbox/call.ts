import type { WorldDatabase } from './world/index.ts';
import type { Person } from './world/people.ts';

/** A refusal. `message` is shown to the person, `code` is for the app. */
export class ApiError extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** The caller, and the tools to answer them. */
export interface Call {
  database: WorldDatabase;
  /** Empty before the login. */
  token: string;
  /** The club that the person acts for, or empty. */
  clubId: string;
  /** Throws unless the caller is logged in. */
  readonly person: Person;
  /** Makes a URL from the path of a picture. */
  link(path: string): string;
  /** Reads an uploaded file. */
  readUpload(id: string): Promise<Buffer>;
}

export function sessionExpired(): ApiError {
  return new ApiError(401, 'SESSION_EXPIRED', '登录已过期，请重新登录');
}
