/** Read by a script in the page (`scripts/homeAhead.ts`), which preloads the home tab for signed-in users. */
const key = 'signed-in';

export function markSignedIn(isSignedIn: boolean): void {
  try {
    if (isSignedIn) localStorage.setItem(key, '1');
    else localStorage.removeItem(key);
  } catch {
    // Without storage, the home tab is only loaded later.
  }
}
