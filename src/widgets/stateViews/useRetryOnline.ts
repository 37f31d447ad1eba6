import { useEffect, useRef } from 'react';

/** A phone says that it is online some moments before its first request gets through. */
const connectingMs = 5000;
const retryPauseMs = 1000;

let onlineSince = Number.NEGATIVE_INFINITY;
globalThis.addEventListener?.('online', () => {
  onlineSince = performance.now();
});

/** Tries again by itself when the phone has a network again. */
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
    // Also runs for a view that appears because the first retry has failed.
    const retrySoon = () => {
      const isConnecting = performance.now() - onlineSince < connectingMs;
      if (isConnecting && !isOver) timer = setTimeout(tryAgain, retryPauseMs);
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
