import type { CSSProperties } from 'react';
import styles from './petStats.module.css';

interface StrokedTitleTextProps {
  text: string;
  /** A black bar runs beneath. */
  hasBar?: boolean;
  /** From green to gold. */
  hasGradient?: boolean;
  fontSize: number;
  outlineWidth: number;
  /** Longer texts take more lines. */
  maxWidth?: number;
}

export function StrokedTitleText({
  text,
  hasBar,
  hasGradient,
  fontSize,
  outlineWidth,
  maxWidth,
}: StrokedTitleTextProps) {
  const style: CSSProperties = { fontSize, maxWidth, '--outline': `${outlineWidth}px` };
  return (
    // The outline is the same text behind the letters.
    <span
      className={styles.stroked}
      style={style}
      data-text={text}
      data-bar={hasBar}
      data-gradient={hasGradient}
    >
      <span>{text}</span>
    </span>
  );
}
