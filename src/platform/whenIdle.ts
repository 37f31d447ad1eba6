/**
 * Runs the task once there is nothing better to do, which may be never on a busy phone unless `latestMs` sets
 * an end to the waiting. Returns the way to call it off.
 */
export function whenIdle(task: () => void, latestMs?: number): () => void {
  // Safari doesn't tell when it is idle.
  if (typeof requestIdleCallback !== 'function') {
    const timer = setTimeout(task, 200);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback(task, latestMs === undefined ? {} : { timeout: latestMs });
  return () => cancelIdleCallback(request);
}
