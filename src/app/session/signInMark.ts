/** What the page itself reads, before any script: whoever is signed in comes to the home tab next. */
const key = 'signed-in';

export function markSignedIn(isSignedIn: boolean): void {
  try {
    if (isSignedIn) localStorage.setItem(key, '1');
    else localStorage.removeItem(key);
  } catch {
    // A phone that stores nothing starts a little later.
  }
}
