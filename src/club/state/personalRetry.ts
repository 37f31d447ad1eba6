import { type RetryConfig, runWithRetryPolicy } from '#/data/retry';

/** Repeats a call until it succeeds, but no longer than the person stays for whom it is made. */
export async function retryWhileSignedIn<T>(
  call: () => Promise<T>,
  config: RetryConfig,
  leaving: AbortSignal,
): Promise<T> {
  leaving.throwIfAborted();
  const run = runWithRetryPolicy(call, config);
  leaving.addEventListener('abort', run.cancel);
  return run.value.finally(() => leaving.removeEventListener('abort', run.cancel));
}
