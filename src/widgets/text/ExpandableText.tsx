import { type MouseEvent, useLayoutEffect, useRef, useState } from 'react';
import styles from './text.module.css';

interface ExpandableTextProps {
  text: string;
  /** The maximum number of lines while the text is collapsed. */
  lines?: number;
  /** Styles the text and the link in it. */
  className?: string;
}

/** Shows the first lines of a text, with a link to expand it. */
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
  /** Measured while collapsed and without the link, since the link takes space too. Undefined until then. */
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
      // A hidden page has no width. Keep the last result until it is visible again.
      if (element.clientWidth === 0 || element.clientWidth === width) return;
      width = element.clientWidth;
      setIsLong(undefined);
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  function toggle(event: MouseEvent) {
    // Don't trigger the card around the text: it often opens a page.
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
