/**
 * Only one browser tab may record for a user. Returns the function that releases the lock, or undefined if another tab
 * holds it.
 */
export async function takeRecordingLock(userId: string): Promise<(() => void) | undefined> {
  // Browsers keep locks from pages that came over plain http.
  if (!navigator.locks) return () => {};
  return new Promise((resolve, reject) => {
    const hold = (lock: Lock | null) => {
      if (lock) return new Promise<void>((release) => resolve(release));
      resolve(undefined);
      return undefined;
    };
    navigator.locks.request(`peltra workout ${userId}`, { ifAvailable: true }, hold).catch(reject);
  });
}
