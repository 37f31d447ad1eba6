import { logFolder } from './logOrder';

/** Where the logs lie, also when nothing has been written yet. */
export async function openLogFolder(): Promise<FileSystemDirectoryHandle> {
  return (await navigator.storage.getDirectory()).getDirectoryHandle(logFolder, { create: true });
}
