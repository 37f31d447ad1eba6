import { openFileStream } from './openFileStream';

/** The app's own files in the origin's private file system. */
async function openFolder(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle('files', { create: true });
}

export async function readAppFile(name: string): Promise<File | undefined> {
  try {
    const entry = await (await openFolder()).getFileHandle(name);
    const file = await entry.getFile();
    // An empty file was left by an app that was closed before the write ended.
    return file.size > 0 ? file : undefined;
  } catch {
    return undefined;
  }
}

/** Atomic: the file has all of the content or stays as it was. */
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
