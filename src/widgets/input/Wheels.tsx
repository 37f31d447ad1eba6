import type { ReactNode } from 'react';
import styles from './wheels.module.css';

/** Lays wheels side by side and highlights their selected rows. Fills the height of its parent. */
export function Wheels({ children, rowHeight }: { children: ReactNode; rowHeight: number }) {
  return (
    <div className={styles.wheels} style={{ '--row-height': `${rowHeight}px` }}>
      {children}
    </div>
  );
}
