import { writeWholeFile } from './writeWholeFile';

/** Atomic: the file gets the new content when the stream is closed, and stays as it was when it is aborted. */
export async function openFileStream(
  entry: FileSystemFileHandle,
): Promise<WritableStream<Blob | Uint8Array<ArrayBuffer>>> {
  if (typeof entry.createWritable === 'function') return entry.createWritable();
  // Before version 26, Safari can write files only in workers.
  const path = await (await navigator.storage.getDirectory()).resolve(entry);
  if (!path) throw new Error(`not one of the app's own files: ${entry.name}`);
  const isWorker = 'createSyncAccessHandle' in entry;
  const write = isWorker ? writeWholeFile : writeInWorker;
  const parts: BlobPart[] = [];
  return new WritableStream({
    write: (part) => void parts.push(part),
    close: () => write(path, new Blob(parts)),
  });
}

function writeInWorker(path: string[], content: Blob): Promise<void> {
  const worker = new Worker(new URL('./fileWriter.ts', import.meta.url), { type: 'module' });
  return new Promise<void>((resolve, reject) => {
    worker.onmessage = ({ data: error }) => (error ? reject(new Error(error)) : resolve());
    worker.onerror = ({ message }) => reject(new Error(message));
    worker.postMessage([path, content]);
  }).finally(() => worker.terminate());
}
