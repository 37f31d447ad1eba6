/** The name of a built file changes with what is in it, and in it stand the names of all others. */
const runningScript = new URL(import.meta.url).pathname;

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
    return answer.ok && !(await answer.text()).includes(runningScript);
  } catch {
    return false;
  }
}
