import { type MouseEvent, useLayoutEffect, useRef, useState } from 'react';
import styles from './text.module.css';

interface ExpandableTextProps {
  text: string;
  /** As many are shown of a longer text. */
  lines?: number;
  /** Gives the text its style; the link takes the same. */
  className?: string;
}

/** The first lines of a text, and all of it on request. */
export function ExpandableText({ text, lines = 2, className = '' }: ExpandableTextProps) {
  const [isExpanded, setIsExpanded] = useState(false);
  if (!text) return null;
  return (
    <div className={`${styles.expandable} ${className}`} style={{ '--lines': lines }}>
      <FoldedText
        key={text}
        text={text}
        isExpanded={isExpanded}
        onToggle={() => setIsExpanded(!isExpanded)}
      />
    </div>
  );
}

interface FoldedTextProps {
  text: string;
  isExpanded: boolean;
  onToggle: () => void;
}

function FoldedText({ text, isExpanded, onToggle }: FoldedTextProps) {
  const box = useRef<HTMLDivElement>(null);
  /** Measured folded and without the link, which takes room itself; undefined until then. */
  const [isLong, setIsLong] = useState<boolean>();

  useLayoutEffect(() => {
    const element = box.current;
    if (element && isLong === undefined) setIsLong(element.scrollHeight > element.clientHeight);
  }, [isLong]);

  useLayoutEffect(() => {
    const element = box.current;
    if (!element) return;
    let width = element.clientWidth;
    const observer = new ResizeObserver(() => {
      // A hidden page has no width; what was measured holds until it is back.
      if (element.clientWidth === 0 || element.clientWidth === width) return;
      width = element.clientWidth;
      setIsLong(undefined);
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  function toggle(event: MouseEvent) {
    // The card around the text often opens a page.
    event.stopPropagation();
    onToggle();
  }

  const link = isLong && (
    <button type="button" className={styles.toggle} aria-expanded={isExpanded} onClick={toggle}>
      {isExpanded ? '收起' : '展开'}
    </button>
  );
  if (isLong && isExpanded) {
    return (
      <div ref={box} className={styles.unfolded}>
        {text}
        {link}
      </div>
    );
  }
  return (
    <div ref={box} className={styles.folded}>
      {link && <span className={styles.end}>{link}</span>}
      {text}
    </div>
  );
}
