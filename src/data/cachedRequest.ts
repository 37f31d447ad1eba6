import { CodedException, ErrorCode } from './errors';
import { isExpiringDataExpired, isExpiringValue } from './expiringValue';
import { failedViewStateFromError, newEmptyViewState, type ViewState } from './viewState';

export type CachePolicy =
  | 'networkOnly'
  /** Answers from the cache and refreshes it in the background. */
  | 'cacheFirst'
  | 'networkFirst'
  /** Yields the cached state, then the network's. Only for `streamCachedRequest`. */
  | 'cacheNetworkStream'
  | 'cacheOnlyOrSync';

export interface CachedRequest<T> {
  policy: CachePolicy;
  fetcher: () => Promise<ViewState<T>>;
  reader?: () => Promise<ViewState<T> | undefined>;
  /** Gets every result of the fetcher, also failed ones, and decides which to store. */
  writer: (result: ViewState<T>) => Promise<unknown>;
}

export async function runCachedRequest<T>(request: CachedRequest<T>): Promise<ViewState<T>> {
  switch (request.policy) {
    case 'networkOnly':
      return request.fetcher();
    case 'cacheFirst': {
      const cached = await readCachedRequest(request);
      if (!isUsable(cached)) return fetchAndStoreCachedRequest(request);
      void fetchAndStoreCachedRequest(request);
      return cached;
    }
    case 'networkFirst': {
      const fetched = await fetchAndStoreCachedRequest(request);
      if (fetched.state === 'success') return fetched;
      // Read the cache directly, to get also an expired value: it is better than a failure.
      const cached = await request.reader?.();
      return cached && isUsable(cached) ? cached : fetched;
    }
    case 'cacheOnlyOrSync': {
      const cached = await readCachedRequest(request);
      return isUsable(cached) ? cached : fetchAndStoreCachedRequest(request);
    }
    case 'cacheNetworkStream':
      throw new CodedException(ErrorCode.unsupported, '请使用streamData的方法');
    default:
      throw new CodedException(ErrorCode.unsupported, '不支持的缓存策略');
  }
}

/** Yields the cached state, if there is one, then the network's. */
export async function* streamCachedRequest<T>(
  request: CachedRequest<T>,
): AsyncGenerator<ViewState<T>, void, undefined> {
  if (request.policy !== 'cacheNetworkStream') {
    yield await runCachedRequest(request);
    return;
  }
  const cached = await readCachedRequest(request);
  if (isUsable(cached)) yield cached;
  yield await fetchAndStoreCachedRequest(request);
}

async function fetchAndStoreCachedRequest<T>(request: CachedRequest<T>): Promise<ViewState<T>> {
  let result: ViewState<T>;
  try {
    result = await request.fetcher();
  } catch (error) {
    return failedViewStateFromError(error);
  }
  // A failed write to the cache must not lose the answer.
  await request.writer(result).catch((error) => console.debug('answer not kept:', error));
  return result;
}

async function readCachedRequest<T>({ reader }: CachedRequest<T>): Promise<ViewState<T>> {
  try {
    const cached = await reader?.();
    const isStale = isExpiringValue(cached?.data) && isExpiringDataExpired(cached.data);
    return !cached || isStale ? newEmptyViewState() : cached;
  } catch (error) {
    return failedViewStateFromError(error);
  }
}

function isUsable(cached: ViewState<unknown>): boolean {
  return cached.state === 'success' && cached.data !== undefined;
}
