/**
 * Takes a lock that one browser tab can hold at a time. Takes it away from another tab, whose `onLost` runs then.
 * Returns the function that releases it.
 */
export function stealTabLock(name: string, onLost: () => void): () => void {
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Pages on plain http have no `navigator.locks`.
  globalThis.navigator?.locks?.request(name, { steal: true }, () => held).catch(onLost);
  return release;
}
