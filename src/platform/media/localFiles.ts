/** In milliseconds. A view may still load a released file until its next render. */
const revocationDelay = 1000;

/** The files that the app holds, by their object URLs. */
const files = new Map<string, File>();

/** Returns an object URL, valid until `releaseLocalFile` or a reload. */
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

/** Compares the files, since each pick creates a new URL, also for the same file. */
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
