import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { VirtualizerHandle } from 'virtua';
import { whenIdle } from '#/platform/whenIdle';

/** Rows are rendered this far outside the viewport, in pixels, so that a fling on a slow phone doesn't outrun them. */
const overscanPx = 600;
/** The maximum delay of a row when the phone is never idle. */
const maxDelayMs = 50;

/** A range of rows. Both ends are included. */
export interface Span {
  first: number;
  last: number;
}

/**
 * The rows to render around the visible ones, and the function that updates them after a scroll. Adds one row at a time,
 * when the phone is idle: several at once would delay the next frame.
 */
export function useRowsAround(
  list: RefObject<VirtualizerHandle | null>,
  items: readonly unknown[],
): [rows: number[], drawSoon: () => void] {
  const [drawn, setDrawn] = useState<Span>({ first: 0, last: -1 });
  const latest = useRef(drawn);
  const cancel = useRef<() => void>(null);
  const drawSoon = useCallback(() => {
    const findNext = () => list.current && nextSpan(list.current, latest.current);
    // Most scroll events need no new row.
    if (cancel.current || findNext() === latest.current) return;
    cancel.current = whenIdle(() => {
      cancel.current = null;
      latest.current = findNext() ?? latest.current;
      setDrawn(latest.current);
    }, maxDelayMs);
  }, [list]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new row requests the next one
  useEffect(drawSoon, [drawn, items]);
  useEffect(() => () => cancel.current?.(), []);
  const rows = useMemo(
    () => Array.from({ length: drawn.last - drawn.first + 1 }, (_, place) => drawn.first + place),
    [drawn],
  );
  return [rows, drawSoon];
}

/** Undefined while the size of the viewport is unknown. */
function nextSpan(list: VirtualizerHandle, drawn: Span): Span | undefined {
  const { scrollOffset, viewportSize } = list;
  if (!viewportSize) return undefined;
  const spanWith = (distance: number): Span => ({
    first: list.findItemIndex(scrollOffset - distance),
    last: list.findItemIndex(scrollOffset + viewportSize + distance),
  });
  return addRow(drawn, spanWith(0), spanWith(overscanPx));
}

/** Adds one of the wanted rows, and removes the others. */
export function addRow(drawn: Span, inView: Span, wanted: Span): Span {
  // After a jump, no rendered row is near the viewport.
  const isNear = drawn.first <= inView.last && drawn.last >= inView.first;
  let { first, last } = isNear ? drawn : inView;
  first = Math.max(wanted.first, Math.min(first, inView.first));
  last = Math.min(wanted.last, Math.max(last, inView.last));
  if (last < wanted.last) last += 1;
  else if (first > wanted.first) first -= 1;
  return first === drawn.first && last === drawn.last ? drawn : { first, last };
}
