import { openFileStream } from './openFileStream';

/** The files that the app keeps on the phone for itself, found by name. */
async function openFolder(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle('files', { create: true });
}

export async function readAppFile(name: string): Promise<File | undefined> {
  try {
    const entry = await (await openFolder()).getFileHandle(name);
    const file = await entry.getFile();
    // The app was closed before an empty file was written.
    return file.size > 0 ? file : undefined;
  } catch {
    return undefined;
  }
}

/** The file is there whole or not at all. */
export async function writeAppFile(name: string, content: Blob): Promise<void> {
  const entry = await (await openFolder()).getFileHandle(name, { create: true });
  const file = (await openFileStream(entry)).getWriter();
  await file.write(content);
  await file.close();
}

export async function deleteAppFiles(isUnneeded: (name: string) => boolean): Promise<void> {
  const folder = await openFolder();
  for await (const name of folder.keys()) {
    if (isUnneeded(name)) await folder.removeEntry(name);
  }
}
