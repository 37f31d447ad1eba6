/**
 * One browser tab records for a person: others could only disturb it. Returns the way to let another one
 * record, or nothing when another one does.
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
