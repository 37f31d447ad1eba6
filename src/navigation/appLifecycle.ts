import { useEffect, useRef } from 'react';

export type AppLifecycleState = 'resumed' | 'inactive' | 'hidden' | 'paused' | 'detached';

export interface AppLifecycleHooks {
  /** The app is in the foreground; also runs at once when it already is. */
  onAppResumed?: () => void;
  onAppPaused?: () => void;
  /** The app is about to end. */
  onAppDetached?: () => void;
}

function dispatchAppLifecycleState(hooks: AppLifecycleHooks, state: AppLifecycleState): void {
  if (state === 'resumed') hooks.onAppResumed?.();
  if (state === 'paused' || state === 'inactive' || state === 'detached') hooks.onAppPaused?.();
  if (state === 'detached') hooks.onAppDetached?.();
}

/** Returns the way to stop observing. */
export function registerAppLifecycleObserver(hooks: AppLifecycleHooks): () => void {
  const stop = new AbortController();
  const { signal } = stop;
  const dispatchVisibility = () => dispatchAppLifecycleState(hooks, readVisibility());
  document.addEventListener('visibilitychange', dispatchVisibility, { signal });
  window.addEventListener(
    'pagehide',
    // A page that the browser only puts aside comes back as it is.
    ({ persisted }) => !persisted && dispatchAppLifecycleState(hooks, 'detached'),
    { signal },
  );
  dispatchVisibility();
  return () => stop.abort();
}

function readVisibility(): AppLifecycleState {
  return document.visibilityState === 'visible' ? 'resumed' : 'paused';
}

/** The calling component hears that the app went to the background or came back. */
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
