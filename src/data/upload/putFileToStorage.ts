import { AppException } from '../errors';

export interface TransferOptions {
  /** Ends the transfer when nothing has moved for so many milliseconds. */
  stallLimit?: number;
  signal?: AbortSignal;
  /** From 0 to 1. */
  onProgress?: (fraction: number) => void;
}

/**
 * The storage knows nothing of the app's session: it gets the headers of the signature and nothing
 * else, and its refusals say nothing about the login.
 */
export function putFileToStorage(
  file: Blob,
  url: string,
  headers: Headers,
  { stallLimit = 30_000, signal, onProgress }: TransferOptions,
): Promise<void> {
  // Unlike `fetch`, this tells how much has been sent.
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
