import type { FocusEvent } from 'react';

/**
 * When the focused control vanishes, its surroundings get the focus: the dialog, or the nearest element that is left, or
 * the title in it. Otherwise keyboards and screen readers start again at the top of the page, and Escape closes nothing.
 */
export function keepFocus({ target, currentTarget: page }: FocusEvent<HTMLElement>): void {
  const around: HTMLElement[] = [];
  for (let next = target.parentElement; next && next !== page; next = next.parentElement) {
    around.push(next);
  }
  requestAnimationFrame(() => {
    const isLost = !target.isConnected || target.closest('[inert]') !== null;
    if (!isLost || page.inert || document.activeElement !== document.body) return;
    const left = around.filter((element) => element.isConnected && !element.closest('[inert]'));
    const [nearest = page] = left;
    const place =
      left.find((element) => element.ariaModal) ??
      nearest.querySelector<HTMLElement>('h1:not([inert] *)') ??
      nearest;
    if (!place.hasAttribute('tabindex')) place.tabIndex = -1;
    place.focus({ preventScroll: true });
  });
}
