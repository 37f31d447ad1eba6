/*
 * Draws one page of a PDF on a canvas and keeps its text inside the element. An observer tells
 * whether the canvas is near the viewport, which starts the drawing. Leaving that area, unmounting
 * or getting another page aborts it and empties the canvas, so a page that comes back is drawn
 * anew.
 */
import type { PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { type RefObject, useEffect, useRef, useState } from 'react';
import styles from './filePreview.module.css';

interface PdfPageProps {
  document: PDFDocumentProxy;
  /** Starts at 1. */
  number: number;
}

/** In pixels. Keeps fine print sharp when the user zooms in. */
const drawnWidth = 1500;

/** Draws the page only near the viewport: a long contract would fill the phone's memory. */
export function PdfPage({ document, number }: PdfPageProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const isNear = useIsNear(canvas);
  const [text, setText] = useState('');

  useEffect(() => {
    const target = canvas.current;
    if (!isNear || !target) return;
    const leaving = new AbortController();
    drawPage(document, number, target, leaving.signal).then(setText, (error) => {
      // An abort makes the drawing reject, too, which is expected and not worth a warning.
      if (!leaving.signal.aborted) console.warn('a page could not be drawn:', error);
    });
    return () => leaving.abort();
  }, [isNear, document, number]);

  return (
    <canvas ref={canvas} className={styles.page}>
      {text}
    </canvas>
  );
}

function useIsNear(element: RefObject<HTMLElement | null>): boolean {
  const [isNear, setIsNear] = useState(false);
  useEffect(() => {
    if (!element.current) return;
    // The margin adds one viewport height above and below: on a screen of 800 pixels, a page 700
    // pixels away is near. Of several queued entries, the last is the newest.
    const observer = new IntersectionObserver(
      (entries) => setIsNear(entries.at(-1)?.isIntersecting ?? false),
      { rootMargin: '100% 0px' },
    );
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [element]);
  return isNear;
}

/** Resolves with the text of the page, for screen readers. */
async function drawPage(
  document: PDFDocumentProxy,
  number: number,
  canvas: HTMLCanvasElement,
  signal: AbortSignal,
): Promise<string> {
  const page = await document.getPage(number);
  // An abort during `getPage` would be missed by the listener below, which isn't attached yet.
  signal.throwIfAborted();
  // A page 600 units wide gets a scale of 2.5.
  const scale = drawnWidth / page.getViewport({ scale: 1 }).width;
  const viewport = page.getViewport({ scale });
  // Setting the size clears a canvas, so it comes before the drawing.
  canvas.width = viewport.width;
  canvas.height = viewport.height;
  // Keeps the page's proportions in the layout after an abort has set the width to 0.
  canvas.style.aspectRatio = `${viewport.width} / ${viewport.height}`;
  const drawing = page.render({ canvas, viewport });
  signal.addEventListener('abort', () => {
    drawing.cancel();
    // Gives the bitmap's memory back, also when the drawing was already complete.
    canvas.width = 0;
  });
  await drawing.promise;
  // Markers of marked content have no `str` and count as empty text.
  const { items } = await page.getTextContent();
  return items.map((item) => ('str' in item ? item.str : '')).join(' ');
}
