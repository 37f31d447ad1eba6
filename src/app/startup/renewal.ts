/**
 * After an update, the server has only the files of the new version. An older page may miss one that isn't in its
 * offline copy: then it reloads. It doesn't reload without a newer version, since that wouldn't help.
 */
export function renewWhenPartIsMissing(): void {
  window.addEventListener('vite:preloadError', async () => {
    if (await isNewerVersionThere()) window.location.reload();
    else await copyNewerVersion();
  });
}

/** With an offline copy, a reload opens the new version only when it is copied. Then the next try reloads. */
async function copyNewerVersion(): Promise<void> {
  const copy = await navigator.serviceWorker?.getRegistration();
  await copy?.update().catch((error) => console.debug('no newer version', error));
}

async function isNewerVersionThere(): Promise<boolean> {
  try {
    const answer = await fetch('/', { cache: 'no-store' });
    // The import map contains a hash of each script.
    const scripts = document.querySelector('script[type="importmap"]')?.textContent ?? '';
    return answer.ok && !(await answer.text()).includes(scripts);
  } catch {
    return false;
  }
}
