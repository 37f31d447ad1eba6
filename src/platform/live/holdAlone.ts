/**
 * Something that one browser tab can have at a time. The newest one gets it, and the one before hears
 * that it is gone. Returns the way to let it go.
 */
export function holdAlone(name: string, onLost: () => void): () => void {
  let letGo = () => {};
  const held = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  // Browsers keep locks from pages that came over plain http.
  globalThis.navigator?.locks?.request(name, { steal: true }, () => held).catch(onLost);
  return letGo;
}
