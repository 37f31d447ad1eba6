/** Only workers have `createSyncAccessHandle`, so the types of pages don't know it. */
export interface WorkerFileHandle extends FileSystemFileHandle {
  createSyncAccessHandle(): Promise<{
    write(bytes: ArrayBuffer | Uint8Array, options: { at: number }): number;
    truncate(size: number): void;
    getSize(): number;
    close(): void;
  }>;
}

/** For workers. A write that fails leaves an empty file, which readers take for none. */
export async function writeWholeFile(path: string[], content: Blob): Promise<void> {
  const bytes = await content.arrayBuffer();
  let folder = await navigator.storage.getDirectory();
  for (const name of path.slice(0, -1)) folder = await folder.getDirectoryHandle(name);
  const entry = (await folder.getFileHandle(path.at(-1) ?? '')) as WorkerFileHandle;
  const file = await entry.createSyncAccessHandle();
  try {
    file.truncate(0);
    if (file.write(bytes, { at: 0 }) === bytes.byteLength) return;
    file.truncate(0);
    throw new Error('no space left');
  } finally {
    file.close();
  }
}
