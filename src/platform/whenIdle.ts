/**
 * Runs the task when the browser is idle, at the latest after `timeoutMs`. Without that, it may never run on a busy
 * phone. Returns the function that cancels it.
 */
export function whenIdle(task: () => void, timeoutMs?: number): () => void {
  // Safari has no `requestIdleCallback`.
  if (typeof requestIdleCallback !== 'function') {
    const timer = setTimeout(task, 200);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback(task, timeoutMs === undefined ? {} : { timeout: timeoutMs });
  return () => cancelIdleCallback(request);
}
