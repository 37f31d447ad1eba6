import { useEffect, useRef } from 'react';

/** Tries again by itself when the phone has a network again. */
export function useRetryOnline(retry: (() => unknown) | undefined): void {
  const latest = useRef(retry);
  useEffect(() => {
    latest.current = retry;
  });
  const isWaiting = retry !== undefined;
  useEffect(() => {
    if (!isWaiting) return;
    const tryAgain = () => void latest.current?.();
    window.addEventListener('online', tryAgain);
    return () => window.removeEventListener('online', tryAgain);
  }, [isWaiting]);
}
