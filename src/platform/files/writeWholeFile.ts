/** The types of pages lack `createSyncAccessHandle`, which only workers have. */
export interface WorkerFileHandle extends FileSystemFileHandle {
  createSyncAccessHandle(): Promise<{
    write(bytes: ArrayBuffer | Uint8Array, options: { at: number }): number;
    truncate(size: number): void;
    getSize(): number;
    close(): void;
  }>;
}

/** Only for workers. A failed write leaves an empty file, which readers treat as absent. */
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
