const pauseMs = 500;

const asked = new Set<string>();
let last = Promise.resolve();

/**
 * Gets pictures that the next page shows, each once and one after the other: what is on the screen
 * comes first.
 */
export function fetchAhead(addresses: readonly (string | undefined)[]): void {
  for (const address of addresses) {
    if (!address || asked.has(address)) continue;
    asked.add(address);
    last = last.then(() => fetchAfterPause(address));
  }
}

/** The file alone: reading a picture would hold up whatever moves meanwhile. */
async function fetchAfterPause(address: string): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, pauseMs));
  try {
    await (await fetch(address, { priority: 'low' })).blob();
  } catch (error) {
    console.debug('not fetched ahead:', address, error);
  }
}
