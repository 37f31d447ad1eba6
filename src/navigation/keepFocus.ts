import type { FocusEvent } from 'react';

/**
 * When the focused control vanishes, the button in its place gets the focus, or else its surroundings: the dialog, or the
 * nearest element that is left, or the title in it. Otherwise keyboards and screen readers start again at the top of the
 * page, and Escape closes nothing.
 */
export function keepFocus({ target, currentTarget: page }: FocusEvent<HTMLElement>): void {
  const around: HTMLElement[] = [];
  for (let outer = target.parentElement; outer && outer !== page; outer = outer.parentElement) {
    around.push(outer);
  }
  const findSuccessor = watchPlace(target);
  requestAnimationFrame(() => {
    const isLost = !target.isConnected || target.closest('[inert]') !== null;
    if (!isLost || page.inert || document.activeElement !== document.body) return;
    const left = around.filter((element) => element.isConnected && !element.closest('[inert]'));
    const [nearest = page] = left;
    const place =
      left.find((element) => element.ariaModal) ??
      findSuccessor() ??
      nearest.querySelector<HTMLElement>('h1:not([inert] *)') ??
      nearest;
    if (place.tabIndex < 0) place.tabIndex = -1;
    place.focus({ preventScroll: true });
  });
}

/** Returns a function that finds the button which has replaced this control, such as "已关注" after "关注". */
function watchPlace(control: Element): () => HTMLElement | undefined {
  const { parentElement, previousElementSibling: previous, nextElementSibling: next } = control;
  return () => {
    const present = previous ? previous.nextElementSibling : parentElement?.firstElementChild;
    const isReplaced = present !== control && present !== next;
    return isReplaced && present instanceof HTMLButtonElement ? present : undefined;
  };
}
