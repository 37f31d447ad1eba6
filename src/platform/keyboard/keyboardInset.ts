import { type RefObject, useLayoutEffect, useSyncExternalStore } from 'react';

const liftDurationMs = 250;

/** How many points of the app the on-screen keyboard covers. Zero where the browser resizes the page. */
export function useKeyboardInset(): number {
  return useSyncExternalStore(watchViewport, readKeyboardInset);
}

/** The height of the keyboard, also where the browser has scrolled the page up for it. */
export function useKeyboardHeight(): number {
  return useSyncExternalStore(watchViewport, readKeyboardHeight);
}

/**
 * Sets `--keyboard` on `box` to the covered height. Animates `lifted` to its new place and keeps the focused field in
 * view.
 */
export function useKeyboardRoom(
  box: RefObject<HTMLElement | null>,
  lifted: RefObject<HTMLElement | null> = box,
): void {
  useLayoutEffect(() => {
    let inset = 0;

    function makeRoom() {
      const next = readKeyboardInset();
      if (next === inset || !box.current) return;
      // The keyboard belongs to a dialog or sheet above this page.
      if (next > 0 && box.current.closest('[inert]')) return;
      inset = next;
      const readTop = () => lifted.current?.getBoundingClientRect().top ?? 0;
      const top = readTop();
      box.current.style.setProperty('--keyboard', `${inset}px`);
      const { activeElement } = document;
      if (box.current.contains(activeElement)) activeElement?.scrollIntoView({ block: 'nearest' });
      const way = top - readTop();
      if (way === 0 || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
      const glide = { translate: [`0 ${way}px`, '0 0'] };
      lifted.current?.animate(glide, { duration: liftDurationMs, easing: 'ease-out' });
    }

    makeRoom();
    return watchViewport(makeRoom);
  }, [box, lifted]);
}

function readKeyboardInset(): number {
  return Math.max(0, readKeyboardHeight() - Math.round(window.visualViewport?.offsetTop ?? 0));
}

function readKeyboardHeight(): number {
  const viewport = window.visualViewport;
  // Zoom makes the visual viewport smaller, too.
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
