import { keepSeenPictures } from '#/platform/pictureCache/pictureCache';

/** The next start needs no network. Waits until the first page has what it needs. */
export function keepOfflineCopy(): void {
  if (import.meta.env.DEV || !('serviceWorker' in navigator)) return;
  keepSeenPictures();
  // Safari doesn't tell when it is idle.
  const whenIdle = window.requestIdleCallback ?? setTimeout;
  whenIdle(() => {
    navigator.serviceWorker
      .register('/service-worker.js')
      .catch((error) => console.debug('no offline copy', error));
  });
}
