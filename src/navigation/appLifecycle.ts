import { useEffect, useRef } from 'react';

export type AppLifecycleState = 'resumed' | 'inactive' | 'hidden' | 'paused' | 'detached';

export interface AppLifecycleHooks {
  /** Called when the app comes to the foreground, and at once if it is already there. */
  onAppResumed?: () => void;
  onAppPaused?: () => void;
  /** Called when the app is closed. */
  onAppDetached?: () => void;
}

function dispatchAppLifecycleState(hooks: AppLifecycleHooks, state: AppLifecycleState): void {
  if (state === 'resumed') hooks.onAppResumed?.();
  if (state === 'paused' || state === 'inactive' || state === 'detached') hooks.onAppPaused?.();
  if (state === 'detached') hooks.onAppDetached?.();
}

/** Returns a function that stops observing. */
export function registerAppLifecycleObserver(hooks: AppLifecycleHooks): () => void {
  const stop = new AbortController();
  const { signal } = stop;
  const dispatchVisibility = () => dispatchAppLifecycleState(hooks, readVisibility());
  document.addEventListener('visibilitychange', dispatchVisibility, { signal });
  window.addEventListener(
    'pagehide',
    // With `persisted`, the browser may restore the page as it is.
    ({ persisted }) => !persisted && dispatchAppLifecycleState(hooks, 'detached'),
    { signal },
  );
  dispatchVisibility();
  return () => stop.abort();
}

function readVisibility(): AppLifecycleState {
  return document.visibilityState === 'visible' ? 'resumed' : 'paused';
}

/** Calls the hooks while the component is mounted. */
export function useAppLifecycle(hooks: AppLifecycleHooks): void {
  const latest = useRef(hooks);
  useEffect(() => {
    latest.current = hooks;
  });
  useEffect(
    () =>
      registerAppLifecycleObserver({
        onAppResumed: () => latest.current.onAppResumed?.(),
        onAppPaused: () => latest.current.onAppPaused?.(),
        onAppDetached: () => latest.current.onAppDetached?.(),
      }),
    [],
  );
}
