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
  /** What is chosen, for those who can't see it. */
  name: string;
  /** The whole numbers to choose from; there may be endlessly many. */
  first: number;
  last: number;
  value: number;
  onChange: (value: number) => void;
  /** Drawn once for each number; a function that stays the same keeps the rows. */
  label: (value: number) => string;
  rowHeight: number;
  /** Takes twice the room of the wheels beside it. */
  isWide?: boolean;
}

/** Rows on either side of the chosen one. At the end of them the wheel grows on. */
const reach = 150;

/** A wheel to turn with a finger. It scrolls and snaps by itself; `<Wheels>` holds one or more. */
export function WheelColumn(props: WheelColumnProps) {
  const { name, first, last, value, onChange, label, rowHeight, isWide } = props;
  const [middle, setMiddle] = useState(value);
  const wheel = useRef<HTMLDivElement>(null);
  const shown = useRef<{ value: number; from: number }>(null);

  const from = Math.max(first, middle - reach);
  const to = Math.min(last, middle + reach);
  const isAtDrawnEnd = (value <= from && from > first) || (value >= to && to < last);
  if (isAtDrawnEnd && value !== middle) setMiddle(value);

  // A wheel that already shows the value may still be turning, and setting it would stop it.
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
    // Another wheel may turn in the same frame, and has to find what this one has chosen.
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
    // At once: the next key may come sooner than a wheel could turn.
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
