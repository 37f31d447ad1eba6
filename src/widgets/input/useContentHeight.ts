import { type RefObject, useLayoutEffect } from 'react';

/**
 * Fallback for browsers without `field-sizing` (Safari before 26.2, Firefox before 152): makes a field as high as its
 * text. Measures after each render, because the field element may have been replaced.
 */
export function useContentHeight(ref: RefObject<HTMLTextAreaElement | null>): void {
  useLayoutEffect(() => {
    const field = ref.current;
    const box = field?.parentElement;
    if (!field || !box || CSS.supports('field-sizing', 'content')) return;
    // Keeps the height of the box while measuring. Otherwise the page gets shorter for a moment and scrolls.
    box.style.minHeight = `${box.offsetHeight}px`;
    field.style.height = '0';
    const borders = field.offsetHeight - field.clientHeight;
    field.style.height = `${field.scrollHeight + borders}px`;
    box.style.minHeight = '';
  });
}
