import { registerAppLifecycleObserver } from '#/navigation/appLifecycle';
import { keepSeenPictures } from '#/platform/pictureCache/pictureCache';
import { whenIdle } from '#/platform/whenIdle';

/** Copies the app to the phone, so that it starts without a network. Waits until the browser is idle. */
export function keepOfflineCopy(): void {
  if (import.meta.env.DEV || !('serviceWorker' in navigator)) return;
  keepSeenPictures();
  whenIdle(() => {
    register().catch((error) => console.debug('no offline copy', error));
  });
}

/**
 * Also looks for a new version when the app comes to the front: on a phone, that happens much more often than a start.
 */
async function register(): Promise<void> {
  const copy = await navigator.serviceWorker.register('/service-worker.js');
  registerAppLifecycleObserver({
    onAppResumed: () => copy.update().catch((error) => console.debug('no newer version', error)),
  });
  // Without this, a phone with little space may delete the app's data, including the session.
  await navigator.storage.persist();
}
