import { AppException } from '../errors';

export interface TransferOptions {
  /** Aborts when there is no progress for this time, in milliseconds. */
  stallLimit?: number;
  signal?: AbortSignal;
  /** From 0 to 1. */
  onProgress?: (fraction: number) => void;
}

/**
 * Sends only the headers of the signature: the storage doesn't know the app's session. For the same reason, a 401 from
 * it doesn't end the session.
 */
export function putFileToStorage(
  file: Blob,
  url: string,
  headers: Headers,
  { stallLimit = 30_000, signal, onProgress }: TransferOptions,
): Promise<void> {
  // `fetch` doesn't report upload progress.
  const request = new XMLHttpRequest();
  let stallTimer: ReturnType<typeof setTimeout>;
  const watchForStall = () => {
    clearTimeout(stallTimer);
    stallTimer = setTimeout(() => request.abort(), stallLimit);
  };
  const abort = () => request.abort();

  return new Promise<void>((resolve, reject) => {
    signal?.throwIfAborted();
    signal?.addEventListener('abort', abort);
    request.open('PUT', url);
    for (const [name, value] of headers) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ loaded, total }) => {
      watchForStall();
      onProgress?.(loaded / total);
    };
    request.onloadend = () => {
      if (request.status === 200) return resolve();
      const cause = signal?.aborted ? signal.reason : `storage status ${request.status}`;
      reject(
        new AppException(request.status ? '上传文件失败' : '网络不稳定，没有上传成功', { cause }),
      );
    };
    watchForStall();
    request.send(file);
  }).finally(() => {
    clearTimeout(stallTimer);
    signal?.removeEventListener('abort', abort);
  });
}
