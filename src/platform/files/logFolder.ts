import { logFolder } from './logCommand';

/** Creates the folder if it is missing. */
export async function openLogFolder(): Promise<FileSystemDirectoryHandle> {
  return (await navigator.storage.getDirectory()).getDirectoryHandle(logFolder, { create: true });
}
