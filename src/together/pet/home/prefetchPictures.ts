const pauseMs = 500;

const asked = new Set<string>();
let last = Promise.resolve();

/**
 * Prefetches pictures of the next page into the HTTP cache. Loads each once, one at a time and with pauses, so that the
 * visible pictures come first.
 */
export function prefetchPictures(addresses: readonly (string | undefined)[]): void {
  for (const address of addresses) {
    if (!address || asked.has(address)) continue;
    asked.add(address);
    last = last.then(() => fetchAfterPause(address));
  }
}

/** Uses `fetch`, since an `Image` would also decode the picture, which blocks animations. */
async function fetchAfterPause(address: string): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, pauseMs));
  try {
    await (await fetch(address, { priority: 'low' })).blob();
  } catch (error) {
    console.debug('failed to prefetch:', address, error);
  }
}
