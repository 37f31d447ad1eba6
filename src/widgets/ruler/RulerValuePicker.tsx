import { type KeyboardEvent, memo, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { playHaptic } from '#/platform/haptics/haptics';
import styles from './ruler.module.css';

interface RulerValuePickerProps extends RulerScale {
  label: string;
  unit: string;
  /** Rounded to a whole number and limited to the range. */
  startValue: number;
  /** Formats the large text above the ruler. */
  formatValue: (value: number) => string;
  /** Also called with the start value at first, since it may have been changed to fit. */
  onChange: (value: number) => void;
}

/** The ruler counts in whole numbers. For smaller steps, the two formats convert the number. */
interface RulerScale {
  min: number;
  max: number;
  /** Formats the text below every tenth tick. */
  formatTick: (value: number) => string;
}

/** The distance between two ticks, in pixels. */
const tickGap = 7;

/** A horizontal ruler that is scrolled to choose a number. */
export function RulerValuePicker({
  label,
  unit,
  startValue,
  min,
  max,
  formatValue,
  formatTick,
  onChange,
}: RulerValuePickerProps) {
  const ruler = useRef<HTMLDivElement>(null);
  const [value, setValue] = useState(() => clamp(Math.trunc(startValue)));

  function clamp(wanted: number) {
    return Math.min(Math.max(wanted, min), max);
  }

  const start = useEffectEvent(() => {
    if (ruler.current) ruler.current.scrollLeft = (value - min) * tickGap;
    onChange(value);
  });
  useLayoutEffect(() => start(), []);

  function readPosition() {
    const newValue = clamp(min + Math.round((ruler.current?.scrollLeft ?? 0) / tickGap));
    if (newValue === value) return;
    setValue(newValue);
    playHaptic('light');
    onChange(newValue);
  }

  function step(event: KeyboardEvent) {
    const direction = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!direction) return;
    event.preventDefault();
    ruler.current?.scrollBy({ left: direction * tickGap });
  }

  return (
    <div className={styles.picker}>
      <span className={styles.label}>{label}</span>
      <p className={styles.value}>
        {formatValue(value)}
        <small>{unit}</small>
      </p>
      <div className={styles.band}>
        <div
          ref={ruler}
          className={styles.ruler}
          role="slider"
          tabIndex={0}
          aria-label={label}
          aria-valuemin={min}
          aria-valuemax={max}
          aria-valuenow={value}
          aria-valuetext={formatValue(value) + unit}
          onScroll={readPosition}
          onKeyDown={step}
        >
          <Ticks min={min} max={max} formatTick={formatTick} />
        </div>
      </div>
    </div>
  );
}

/** Memoized: there are hundreds of ticks, and the value changes with each one that passes. */
const Ticks = memo(
  ({ min, max, formatTick }: RulerScale) =>
    Array.from({ length: max - min + 1 }, (_, i) => min + i).map((value) => (
      <span key={value} className={styles.tick} data-long={value % 5 === 0 || undefined}>
        {value % 10 === 0 && formatTick(value)}
      </span>
    )),
  (before, after) => before.min === after.min && before.max === after.max,
);
