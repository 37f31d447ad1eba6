import {
  type KeyboardEvent,
  type MouseEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import styles from './wheels.module.css';

interface WheelColumnProps {
  /** The accessible name. */
  name: string;
  /** The range of whole numbers. Both ends may be infinite. */
  first: number;
  last: number;
  value: number;
  onChange: (value: number) => void;
  /** Pass a stable function: a new one renders all rows again. */
  label: (value: number) => string;
  rowHeight: number;
  /** Twice as wide as the other wheels. */
  isWide?: boolean;
}

/** Rendered rows on either side of the selected one. More are added when the wheel gets there. */
const reach = 150;

/** One wheel of a picker. It scrolls and snaps natively. Put one or more into `<Wheels>`. */
export function WheelColumn(props: WheelColumnProps) {
  const { name, first, last, value, onChange, label, rowHeight, isWide } = props;
  const [middle, setMiddle] = useState(value);
  const wheel = useRef<HTMLDivElement>(null);
  const shown = useRef<{ value: number; from: number }>(null);

  const from = Math.max(first, middle - reach);
  const to = Math.min(last, middle + reach);
  const isAtDrawnEnd = (value <= from && from > first) || (value >= to && to < last);
  if (isAtDrawnEnd && value !== middle) setMiddle(value);

  // Don't set `scrollTop` when the wheel already shows the value: that would stop a wheel that still turns.
  useLayoutEffect(() => {
    if (shown.current?.value === value && shown.current.from === from) return;
    shown.current = { value, from };
    if (wheel.current) wheel.current.scrollTop = (value - from) * rowHeight;
  });

  const rows = useMemo(
    () =>
      Array.from({ length: to - from + 1 }, (_, index) => from + index).map((number) => (
        <div key={number} className={styles.row}>
          {label(number)}
        </div>
      )),
    [from, to, label],
  );

  function handleScroll() {
    if (!wheel.current || !shown.current) return;
    const row = Math.round(wheel.current.scrollTop / rowHeight);
    const turned = Math.min(to, Math.max(from, from + row));
    if (turned === shown.current.value) return;
    shown.current.value = turned;
    // Another wheel may turn in the same frame and must see this new value.
    flushSync(() => onChange(turned));
  }

  function handleClick({ clientY, currentTarget }: MouseEvent) {
    const { top, height } = currentTarget.getBoundingClientRect();
    const row = value - from + Math.round((clientY - top - height / 2) / rowHeight);
    currentTarget.scrollTo({ top: row * rowHeight, behavior: 'smooth' });
  }

  function handleKey(event: KeyboardEvent) {
    const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    if (!step) return;
    event.preventDefault();
    // Don't wait for the scroll event: the next key may come sooner.
    const next = Math.min(last, Math.max(first, value + step));
    if (next !== value) onChange(next);
  }

  return (
    <div
      ref={wheel}
      className={styles.column}
      data-wide={isWide || undefined}
      role="spinbutton"
      tabIndex={0}
      aria-label={name}
      aria-valuenow={value}
      aria-valuetext={label(value)}
      onScroll={handleScroll}
      onClick={handleClick}
      onKeyDown={handleKey}
    >
      {rows}
    </div>
  );
}
