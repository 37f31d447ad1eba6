import {
  ApiCallError,
  AppException,
  CodedException,
  describeCodedException,
  ErrorCode,
  recogniseNetworkError,
} from './errors';

export type ViewStateKind = 'init' | 'loading' | 'success' | 'empty' | 'failed';

/** The immutable result of a load. */
export type ViewState<T> = ViewStateValue<T> &
  (
    | { readonly state: 'success'; readonly data: T }
    | { readonly state: Exclude<ViewStateKind, 'success'> }
  );

interface ViewStateFields<T> {
  state: ViewStateKind;
  data?: T | undefined;
  /** An error message for the user. */
  message?: string | undefined;
  /** One of `ErrorCode` or the server's own; "0" without an error. */
  code?: string;
}

class ViewStateValue<T> {
  readonly state: ViewStateKind;
  readonly data: T | undefined;
  readonly message: string | undefined;
  readonly code: string;
  /** The cursor of the next page. Undefined or empty after the last page. */
  readonly nextCursor: string | undefined;
  /** Whether the data is a page of a list. */
  readonly hasCursor: boolean;

  constructor({ state, data, message, code = '0' }: ViewStateFields<T>) {
    this.state = state;
    this.data = data;
    this.message = message;
    this.code = code;
    const cursor = readNextCursor(data);
    this.hasCursor = cursor !== undefined;
    this.nextCursor = cursor ?? undefined;
  }

  toString(): string {
    return `OVMutexResult{state: OVMutexState.${this.state}, data: ${this.data ?? null}, errorMsg: ${this.message ?? null}, code: ${this.code}}`;
  }
}

function newViewState<T>(fields: ViewStateFields<T>): ViewState<T> {
  return new ViewStateValue(fields) as ViewState<T>;
}

/** `undefined` for data that isn't paged, `null` for the last page. */
function readNextCursor(data: unknown): string | null | undefined {
  if (typeof data !== 'object' || data === null || !('nextCursor' in data)) return undefined;
  const cursor = data.nextCursor ?? null;
  if (cursor === null || typeof cursor === 'string') return cursor;
  console.debug('next cursor is no text:', typeof cursor);
  return undefined;
}

export function newInitialViewState<T>(): ViewState<T> {
  return newViewState<T>({ state: 'init' });
}

export function newLoadingViewState<T>(): ViewState<T> {
  return newViewState<T>({ state: 'loading' });
}

export function newSuccessViewState<T>(data: T): ViewState<T> {
  return newViewState({ state: 'success', data });
}

export function newEmptyViewState<T>(): ViewState<T> {
  return newViewState<T>({ state: 'empty' });
}

export function newFailedViewState<T>({
  code = ErrorCode.unknown as string,
  message = '未知错误',
} = {}): ViewState<T> {
  return newViewState<T>({ state: 'failed', code, message });
}

export function failedViewStateFromError<T>(thrown: unknown): ViewState<T> {
  const error = recogniseNetworkError(thrown);
  const code = error instanceof CodedException ? error.code : ErrorCode.unknown;
  return newFailedViewState({ code, message: describeRpcError(error) });
}

/** A copy with these changes. A value that is `undefined` changes nothing. */
export function copyViewStateWith<T>(
  view: ViewState<T>,
  changes: Partial<ViewStateFields<T>>,
): ViewState<T> {
  return newViewState({
    state: changes.state ?? view.state,
    data: changes.data ?? view.data,
    message: changes.message ?? view.message,
    code: changes.code ?? view.code,
  });
}

/** The mapper also runs when there is no data. */
export function mapViewStateData<T, R>(
  mapper: (data: T | undefined) => R,
  view: ViewState<T>,
): ViewState<R> {
  const { state, message, code } = view;
  return newViewState({ state, data: mapper(view.data), message, code });
}

/** Never rejects: an error becomes a failed view state. */
export async function wrapAsViewState<T>(value: Promise<T>): Promise<ViewState<T>> {
  try {
    return newSuccessViewState(await value);
  } catch (error) {
    return failedViewStateFromError(error);
  }
}

/** An error message for the user. The messages of browsers and of bugs aren't shown to them. */
export function describeRpcError(thrown: unknown): string {
  const error = recogniseNetworkError(thrown);
  if (error instanceof ApiCallError) return describeApiCallError(error);
  if (error instanceof CodedException) return describeCodedException(error);
  if (error instanceof AppException) return error.message;
  if (typeof error === 'string') return error;
  console.debug('unforeseen:', error);
  return '出错啦, 请重试';
}

function describeApiCallError({ code, httpStatus, message }: ApiCallError): string {
  if (code === ErrorCode.server) return message;
  if (httpStatus >= 500 && httpStatus < 600) return '服务器异常';
  if (httpStatus >= 400 && httpStatus < 500) return message;
  return '出错了，请稍后重试';
}

/** False for data that isn't paged. */
export function isLastPage(view: ViewState<unknown>): boolean {
  return view.hasCursor && !view.nextCursor;
}

export function isViewStateEmpty(view: ViewState<unknown>): boolean {
  if (view.state === 'empty') return true;
  if (view.state !== 'success') return false;
  const { data } = view;
  return Array.isArray(data) ? data.length === 0 : data instanceof Map && data.size === 0;
}
