import { useEffect, useRef } from 'react';

/** After the `online` event, requests may still fail for a moment. Retry during this time. */
const connectingMs = 5000;
const retryDelayMs = 1000;

let onlineSince = Number.NEGATIVE_INFINITY;
globalThis.addEventListener?.('online', () => {
  onlineSince = performance.now();
});

/** Retries when the phone is online again. */
export function useRetryOnline(retry: (() => unknown) | undefined): void {
  const latest = useRef(retry);
  useEffect(() => {
    latest.current = retry;
  });
  const isWaiting = retry !== undefined;
  useEffect(() => {
    if (!isWaiting) return;
    let isOver = false;
    let timer: ReturnType<typeof setTimeout>;
    const tryAgain = async () => {
      clearTimeout(timer);
      await latest.current?.();
      retrySoon();
    };
    // Called at once too: the view may have been mounted because the first retry failed.
    const retrySoon = () => {
      const isConnecting = performance.now() - onlineSince < connectingMs;
      if (isConnecting && !isOver) timer = setTimeout(tryAgain, retryDelayMs);
    };
    retrySoon();
    window.addEventListener('online', tryAgain);
    return () => {
      isOver = true;
      clearTimeout(timer);
      window.removeEventListener('online', tryAgain);
    };
  }, [isWaiting]);
}
