import { type RefObject, useLayoutEffect } from 'react';

/**
 * Makes a field as high as its text where the browser doesn't know `field-sizing`: Safari before 26.2 and
 * Firefox before 152. Measures after each draw, since the field may also have been drawn anew.
 */
export function useContentHeight(ref: RefObject<HTMLTextAreaElement | null>): void {
  useLayoutEffect(() => {
    const field = ref.current;
    const box = field?.parentElement;
    if (!field || !box || CSS.supports('field-sizing', 'content')) return;
    // Otherwise the page gets shorter for a moment and scrolls.
    box.style.minHeight = `${box.offsetHeight}px`;
    field.style.height = '0';
    const borders = field.offsetHeight - field.clientHeight;
    field.style.height = `${field.scrollHeight + borders}px`;
    box.style.minHeight = '';
  });
}
