import { useSyncExternalStore } from 'react';

/**
 * How many points the on-screen keyboard covers at the lower end of the app. Zero where the browser
 * makes room by itself.
 */
export function useKeyboardInset(): number {
  return useSyncExternalStore(watchViewport, readKeyboardInset);
}

function readKeyboardInset(): number {
  const viewport = window.visualViewport;
  // What is zoomed in on is smaller too, without any keyboard.
  if (!viewport || viewport.scale > 1) return 0;
  const visibleEnd = viewport.offsetTop + viewport.height;
  return Math.max(0, Math.round(document.documentElement.clientHeight - visibleEnd));
}

function watchViewport(listener: () => void): () => void {
  window.visualViewport?.addEventListener('resize', listener);
  window.visualViewport?.addEventListener('scroll', listener);
  return () => {
    window.visualViewport?.removeEventListener('resize', listener);
    window.visualViewport?.removeEventListener('scroll', listener);
  };
}
