/**
 * After an update the server has only the parts of the new version. A page that was opened before,
 * and has no copy of its own, misses one sooner or later: it starts anew where it is. Without a newer
 * version that would help nobody.
 */
export function renewWhenPartIsMissing(): void {
  window.addEventListener('vite:preloadError', async () => {
    if (await isNewerVersionThere()) window.location.reload();
  });
}

async function isNewerVersionThere(): Promise<boolean> {
  try {
    const answer = await fetch('/', { cache: 'no-store' });
    // It names every script by a hash of its content.
    const scripts = document.querySelector('script[type="importmap"]')?.textContent ?? '';
    return answer.ok && !(await answer.text()).includes(scripts);
  } catch {
    return false;
  }
}
