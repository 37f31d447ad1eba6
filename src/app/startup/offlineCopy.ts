/** The next start needs no network. Waits until the first page has what it needs. */
export function keepOfflineCopy(): void {
  if (import.meta.env.DEV || !('serviceWorker' in navigator)) return;
  requestIdleCallback(() => {
    navigator.serviceWorker
      .register('/service-worker.js')
      .catch((error) => console.debug('no offline copy', error));
  });
}
