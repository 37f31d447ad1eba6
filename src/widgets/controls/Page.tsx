import type { CSSProperties, ReactNode } from 'react';
import { PageAppBar } from './PageAppBar';
import styles from './page.module.css';

interface PageProps {
  /** Heads the page with the usual bar; `bar` takes its place, `null` leaves it out. */
  title?: string;
  bar?: ReactNode;
  children: ReactNode;
  /** Stands below the scrolling part, above the phone's own bar. */
  footer?: ReactNode;
  className?: string;
  style?: CSSProperties;
}

/** The frame of most pages: a bar, a part that scrolls, and perhaps something to press below. */
export function Page({ title, bar, children, footer, className = '', style }: PageProps) {
  return (
    <div className={`${styles.page} ${className}`} style={style}>
      {bar === undefined ? <PageAppBar title={title} /> : bar}
      <main className={styles.body}>{children}</main>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </div>
  );
}
