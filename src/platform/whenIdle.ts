/** Runs the task once there is nothing better to do. Returns the way to call it off. */
export function whenIdle(task: () => void): () => void {
  // Safari doesn't tell when it is idle.
  if (typeof requestIdleCallback !== 'function') {
    const timer = setTimeout(task, 200);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback(task);
  return () => cancelIdleCallback(request);
}
