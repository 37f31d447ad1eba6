import type { ReactNode } from 'react';
import styles from './wheels.module.css';

/** Lays wheels side by side, with a band over their chosen rows. As high as the space it is given. */
export function Wheels({ children, rowHeight }: { children: ReactNode; rowHeight: number }) {
  return (
    <div className={styles.wheels} style={{ '--row-height': `${rowHeight}px` }}>
      {children}
    </div>
  );
}
