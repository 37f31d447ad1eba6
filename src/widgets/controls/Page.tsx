import { type CSSProperties, type ReactNode, useRef } from 'react';
import { useKeyboardRoom } from '#/platform/keyboard/keyboardInset';
import { PageAppBar } from './PageAppBar';
import styles from './page.module.css';

interface PageProps {
  /** The title of the default bar. `bar` replaces that bar, and `null` removes it. */
  title?: string;
  bar?: ReactNode;
  children: ReactNode;
  /** Stays below the scrolling part, above the phone's own bar or the keyboard. */
  footer?: ReactNode;
  className?: string;
  style?: CSSProperties;
}

/** The layout of most pages: a bar, a scrolling body and an optional footer. */
export function Page({ title, bar, children, footer, className = '', style }: PageProps) {
  const page = useRef<HTMLDivElement>(null);
  const lowerEnd = useRef<HTMLElement>(null);
  useKeyboardRoom(page, lowerEnd);
  return (
    <div ref={page} className={`${styles.page} ${className}`} style={style}>
      {bar === undefined ? <PageAppBar title={title} /> : bar}
      <main className={styles.body}>{children}</main>
      {footer && (
        <footer ref={lowerEnd} className={styles.footer}>
          {footer}
        </footer>
      )}
    </div>
  );
}
