import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { VirtualizerHandle } from 'virtua';
import { whenIdle } from '#/platform/whenIdle';

/** Most of a screen, in pixels: a fling on a slow phone doesn't outrun the rows and their pictures. */
const drawnAround = 600;
/** A phone that is busy all the time draws them nevertheless. */
const latestMs = 50;

/** Both rows belong to it. */
export interface Span {
  first: number;
  last: number;
}

/**
 * The rows above and below those in view, and what asks for more after a scroll. They come one by one,
 * when there is time between two frames: several at once would hold up whatever moves.
 */
export function useRowsAround(
  list: RefObject<VirtualizerHandle | null>,
  items: readonly unknown[],
): [rows: number[], drawSoon: () => void] {
  const [drawn, setDrawn] = useState<Span>({ first: 0, last: -1 });
  const cancel = useRef<() => void>(null);
  const drawSoon = useCallback(() => {
    cancel.current ??= whenIdle(() => {
      cancel.current = null;
      const rows = list.current;
      if (!rows?.viewportSize) return;
      const spanWith = (distance: number): Span => ({
        first: rows.findItemIndex(rows.scrollOffset - distance),
        last: rows.findItemIndex(rows.scrollOffset + rows.viewportSize + distance),
      });
      setDrawn((before) => addRow(before, spanWith(0), spanWith(drawnAround)));
    }, latestMs);
  }, [list]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each row comes another, and new items too
  useEffect(drawSoon, [drawn, items]);
  useEffect(() => () => cancel.current?.(), []);
  const rows = useMemo(
    () => Array.from({ length: drawn.last - drawn.first + 1 }, (_, place) => drawn.first + place),
    [drawn],
  );
  return [rows, drawSoon];
}

/** Adds one of the wanted rows, and drops those that are wanted no more. */
export function addRow(drawn: Span, inView: Span, wanted: Span): Span {
  // After a jump nothing of it is near.
  const isNear = drawn.first <= inView.last && drawn.last >= inView.first;
  let { first, last } = isNear ? drawn : inView;
  first = Math.max(wanted.first, Math.min(first, inView.first));
  last = Math.min(wanted.last, Math.max(last, inView.last));
  if (last < wanted.last) last += 1;
  else if (first > wanted.first) first -= 1;
  return first === drawn.first && last === drawn.last ? drawn : { first, last };
}
