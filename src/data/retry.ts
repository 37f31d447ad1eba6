/*
 * Repeats a failing asynchronous call by one of three strategies, which the config selects.
 * `runWithRetryPolicy` starts the loop and hands out a `cancel`, while `awaitWithRetryPolicy` ties
 * that `cancel` to the end of the session. Caller and loop share a small `run` object whose flag
 * is read only before an attempt. The two bounded strategies end with the last failure; the
 * exponential one goes on until it succeeds or is cancelled.
 */
import { CodedException, ErrorCode, RetryCancelledError } from './errors';
import { requestContext } from './requestContext';

export type RetryStrategy = 'numberOfRetries' | 'timeOut' | 'exponential';

export interface RetryConfig {
  strategy: RetryStrategy;
  /** The pause between attempts: fixed for `timeOut`, doubling for `exponential`. */
  intervalMs: number;
}

/** A call that is retried until it succeeds or is given up. */
export interface RetryRun<T> {
  value: Promise<T>;
  /** Prevents further attempts. A running one isn't aborted. */
  cancel(): void;
}

/**
 * Counts the first call too, so there are at most three repeats.
 */
const maxAttempts = 4;
/** Retries without a delay help against a broken connection, but not when the backend is silent. */
const maxRetryMs = 5000;
const maxSummedPausesMs = 10_000;
const maxDelayMs = 30_000;

export function runWithRetryPolicy<T>(call: () => Promise<T>, config: RetryConfig): RetryRun<T> {
  const run = { isCancelled: false };
  return {
    value: strategyOf(config)(call, config.intervalMs, run),
    cancel: () => {
      run.isCancelled = true;
    },
  };
}

/** Stops the retries when the session ends. */
export async function awaitWithRetryPolicy<T>(
  call: () => Promise<T>,
  config: RetryConfig,
  sessionEnd = requestContext.sessionEnd,
): Promise<T> {
  // A listener that is added after the abort would not be called, so an ended session must be
  // caught here.
  sessionEnd.throwIfAborted();
  const run = runWithRetryPolicy(call, config);
  sessionEnd.addEventListener('abort', run.cancel);
  // The session outlives the call: without the removal, its signal would gather one listener for
  // each finished call.
  return run.value.finally(() => sessionEnd.removeEventListener('abort', run.cancel));
}

type Strategy = <T>(
  call: () => Promise<T>,
  intervalMs: number,
  run: { readonly isCancelled: boolean },
) => Promise<T>;

function strategyOf({ strategy }: RetryConfig): Strategy {
  switch (strategy) {
    case 'numberOfRetries':
      return retryNumberOfTimes;
    case 'timeOut':
      return retryUntilTimeout;
    case 'exponential':
      return retryExponential;
    default:
      throw new CodedException(ErrorCode.unsupported, '不支持的重试策略。');
  }
}

const retryNumberOfTimes: Strategy = async (call, _, run) => {
  let lastFailure: unknown = newRetryGaveUpError();
  const end = performance.now() + maxRetryMs;
  for (let attempts = 0; attempts < maxAttempts && !run.isCancelled; attempts += 1) {
    try {
      return await call();
    } catch (failure) {
      // The time is checked only after a failure. If each call fails after 2 s, the failures come
      // at 2, 4 and 6 s, and the third is thrown although a fourth attempt was left.
      if (isProgrammingError(failure) || performance.now() >= end) throw failure;
      lastFailure = failure;
    }
  }
  throw lastFailure;
};

const retryUntilTimeout: Strategy = async (call, intervalMs, run) => {
  let lastFailure: unknown = newRetryGaveUpError();
  // Adds up the pauses, not the time spent in calls, so `intervalMs` must be above 0. With 3000,
  // attempts start at sums of 0, 3000, 6000 and 9000; 12000 ends the loop.
  for (let paused = 0; paused <= maxSummedPausesMs && !run.isCancelled; paused += intervalMs) {
    try {
      return await call();
    } catch (failure) {
      if (isProgrammingError(failure)) throw failure;
      lastFailure = failure;
    }
    // Also follows the last attempt, so the final failure is thrown one interval late.
    await pause(intervalMs);
  }
  throw lastFailure;
};

const retryExponential: Strategy = async (call, intervalMs, run) => {
  // With an interval of 1000 the pauses are 2, 4, 8 and 16 s, then 30 s each. A cancel during a
  // pause takes effect when the pause ends.
  for (let pauseMs = intervalMs * 2; !run.isCancelled; pauseMs *= 2) {
    try {
      return await call();
    } catch (failure) {
      console.debug('exponential retry got exception:', failure);
    }
    await pauseUntilOnline(Math.min(pauseMs, maxDelayMs));
  }
  throw new RetryCancelledError();
};

/** A retry helps against a bad connection, not against a bug. */
function isProgrammingError(failure: unknown): boolean {
  return (
    failure instanceof TypeError ||
    failure instanceof ReferenceError ||
    failure instanceof RangeError
  );
}

function pause(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Ends early when the phone is online again. */
function pauseUntilOnline(ms: number): Promise<void> {
  return new Promise((resolve) => {
    const goOn = () => {
      clearTimeout(timer);
      globalThis.removeEventListener?.('online', goOn);
      resolve();
    };
    // Where there are no global events, this timer alone ends the pause.
    const timer = setTimeout(goOn, ms);
    globalThis.addEventListener?.('online', goOn);
  });
}

function newRetryGaveUpError(): CodedException {
  return new CodedException(ErrorCode.unknown, '重试出现未知错误');
}
