/**
 * After an update, the server has only the files of the new version. An older page without an offline copy may miss
 * one: then it reloads. It doesn't reload without a newer version, since that wouldn't help.
 */
export function renewWhenPartIsMissing(): void {
  window.addEventListener('vite:preloadError', async () => {
    if (await isNewerVersionThere()) window.location.reload();
  });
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
