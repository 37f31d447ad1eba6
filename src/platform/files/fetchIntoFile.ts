import { openFileStream } from './openFileStream';

/** A connection that is only slow goes on; one that is dead must not keep people waiting. */
const longestSilenceMs = 60_000;

/**
 * Writes what lies at the address into the file, which gets all of it or nothing. The file is made when
 * there is something to write. Answers the status of the answer.
 */
export async function fetchIntoFile(
  address: string,
  makeFile: () => Promise<FileSystemFileHandle>,
  signal?: AbortSignal,
): Promise<number> {
  signal?.throwIfAborted();
  const limits = new AbortController();
  // `AbortSignal.any` is missing in Safari before 17.4.
  signal?.addEventListener('abort', () => limits.abort(signal.reason));
  let timer: ReturnType<typeof setTimeout> | undefined;
  const awaitMore = () => {
    clearTimeout(timer);
    timer = setTimeout(() => limits.abort(new Error(`silence: ${address}`)), longestSilenceMs);
  };
  awaitMore();
  try {
    const { ok, status, body } = await fetch(address, { signal: limits.signal });
    if (ok && body) await writeAll(body.getReader(), await makeFile(), awaitMore);
    return status;
  } finally {
    clearTimeout(timer);
  }
}

/** Chromium cancels the end of what is piped through a stream that only watches, so this reads by hand. */
async function writeAll(
  reader: ReadableStreamDefaultReader<Uint8Array<ArrayBuffer>>,
  entry: FileSystemFileHandle,
  onMore: () => void,
): Promise<void> {
  const file = (await openFileStream(entry)).getWriter();
  try {
    for (;;) {
      const { done, value } = await reader.read();
      if (done) break;
      onMore();
      await file.write(value);
    }
    await file.close();
  } catch (error) {
    await Promise.allSettled([reader.cancel(), file.abort()]);
    throw error;
  }
}
