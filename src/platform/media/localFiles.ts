/** A view that shows a released file may ask for it once more before it is drawn anew. */
const revocationDelay = 1000;

/** The files that the app holds now, by the address under which pictures and players find them. */
const files = new Map<string, File>();

/** The address is the file's own until `releaseLocalFile`, and means nothing after a reload. */
export function addLocalFile(file: File): string {
  const uri = URL.createObjectURL(file);
  files.set(uri, file);
  return uri;
}

export function hasLocalFile(uri: string): boolean {
  return files.has(uri);
}

export function getLocalFile(uri: string): File {
  const file = files.get(uri);
  if (!file) throw new Error(`no local file at ${uri || 'an empty address'}`);
  return file;
}

/** Every pick makes a new address, also for a file that was picked before. */
export function isSameLocalFile(uri: string, otherUri: string): boolean {
  const file = files.get(uri);
  const other = files.get(otherUri);
  if (!file || !other) return false;
  return (
    file.name === other.name && file.size === other.size && file.lastModified === other.lastModified
  );
}

export function releaseLocalFile(uri: string): void {
  if (files.delete(uri)) setTimeout(() => URL.revokeObjectURL(uri), revocationDelay);
}
