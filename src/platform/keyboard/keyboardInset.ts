import { useSyncExternalStore } from 'react';

/**
 * How many points the on-screen keyboard covers at the lower end of the app. Zero where the browser
 * makes room by itself.
 */
export function useKeyboardInset(): number {
  return useSyncExternalStore(watchViewport, readKeyboardInset);
}

/** How high the keyboard is, also where the browser has pushed the page up to make it room. */
export function useKeyboardHeight(): number {
  return useSyncExternalStore(watchViewport, readKeyboardHeight);
}

function readKeyboardInset(): number {
  return Math.max(0, readKeyboardHeight() - Math.round(window.visualViewport?.offsetTop ?? 0));
}

function readKeyboardHeight(): number {
  const viewport = window.visualViewport;
  // What is zoomed in on is smaller too, without any keyboard.
  if (!viewport || viewport.scale > 1) return 0;
  return Math.max(0, Math.round(document.documentElement.clientHeight - viewport.height));
}

function watchViewport(listener: () => void): () => void {
  window.visualViewport?.addEventListener('resize', listener);
  window.visualViewport?.addEventListener('scroll', listener);
  return () => {
    window.visualViewport?.removeEventListener('resize', listener);
    window.visualViewport?.removeEventListener('scroll', listener);
  };
}
