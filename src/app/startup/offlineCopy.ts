import { registerAppLifecycleObserver } from '#/navigation/appLifecycle';
import { keepSeenPictures } from '#/platform/pictureCache/pictureCache';
import { whenIdle } from '#/platform/whenIdle';

/** The next start needs no network. Waits until the first page has what it needs. */
export function keepOfflineCopy(): void {
  if (import.meta.env.DEV || !('serviceWorker' in navigator)) return;
  keepSeenPictures();
  whenIdle(() => {
    register().catch((error) => console.debug('no offline copy', error));
  });
}

/** An app on a phone is left and opened again far more often than it is started. */
async function register(): Promise<void> {
  const copy = await navigator.serviceWorker.register('/service-worker.js');
  registerAppLifecycleObserver({
    onAppResumed: () => copy.update().catch((error) => console.debug('no newer version', error)),
  });
  // A phone that runs short of space clears what nobody has asked to keep, the login included.
  await navigator.storage.persist();
}
