export const ErrorCode = {
  unknown: '86500',
  sessionExpired: '86501',
  network: '86502',
  /** The server's error contained no code. */
  server: '86503',
  unsupported: '86504',
  noSuitableCity: '86505',
  cancelled: '86506',
} as const;

/** A failure with a message that can be shown to the user. */
export class AppException extends Error {
  override name = 'AppException';

  override toString(): string {
    return `CommonException{message: ${this.message}}`;
  }
}

export class CodedException extends AppException {
  override name = 'CodedException';

  /** The code is one of `ErrorCode` or the server's own. */
  constructor(
    readonly code: string,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }

  override toString(): string {
    return `OVException{cause: ${describeCodedException(this)}}`;
  }
}

/** A call to the backend that failed. `httpStatus` is 0 when no answer came. */
export class ApiCallError extends CodedException {
  override name = 'ApiCallError';

  constructor(
    readonly httpStatus: number,
    readonly responseHeaders: Record<string, string>,
    code: string,
    message: string,
    options?: ErrorOptions,
  ) {
    super(code, message, options);
  }

  override toString(): string {
    const hasHeaders = Object.keys(this.responseHeaders).length > 0;
    const headers = hasHeaders ? JSON.stringify(this.responseHeaders) : '';
    return `Protobuf Error [${this.httpStatus}] [${this.code}] [${this.message}] ${headers}`;
  }
}

/** True for a 4xx answer. After any other failure the backend may still have done the work. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof ApiCallError && error.httpStatus >= 400 && error.httpStatus < 500;

/** For a call without an answer. */
export function newNetworkError(cause: unknown): ApiCallError {
  return new ApiCallError(0, {}, ErrorCode.network, '网络连接失败', { cause });
}

/**
 * Scripts and styles are loaded over the network at first use. If that fails, the browser's message is the only sign.
 */
export function recogniseNetworkError(error: unknown): unknown {
  if (!(error instanceof Error) || error instanceof AppException) return error;
  const isPartMissing = /import(ed|ing) .*module|preload CSS/i.test(error.message);
  return isPartMissing ? newNetworkError(error) : error;
}

export class RetryCancelledError extends CodedException {
  override name = 'RetryCancelledError';

  constructor() {
    super(ErrorCode.cancelled, 'Future was canceled');
  }
}

export function describeCodedException(error: CodedException): string {
  return `${error.code}: ${error.message}`;
}
