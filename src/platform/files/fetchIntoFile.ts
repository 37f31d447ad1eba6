import { openFileStream } from './openFileStream';

/** Restarted by each received chunk, so that a slow download can finish. */
const silenceTimeoutMs = 60_000;

/**
 * Downloads a URL into a file: all of it or nothing. The file is created once the answer has a body. Returns the HTTP
 * status.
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
  const restartTimeout = () => {
    clearTimeout(timer);
    timer = setTimeout(() => limits.abort(new Error(`silence: ${address}`)), silenceTimeoutMs);
  };
  restartTimeout();
  try {
    const { ok, status, body } = await fetch(address, { signal: limits.signal });
    if (ok && body) await writeAll(body.getReader(), await makeFile(), restartTimeout);
    return status;
  } finally {
    clearTimeout(timer);
  }
}

/** Not with `pipeThrough` and a `TransformStream`: Chromium cancels the end of the download there. */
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
