import { Children, type ReactNode } from 'react';
import styles from './feedingPanel.module.css';

/** Rows of five; the last one stands in the middle. */
export function FivePerRowGrid({ children }: { children: ReactNode }) {
  return (
    <ul className={styles.fivePerRow}>
      {Children.map(children, (child) => (
        <li>{child}</li>
      ))}
    </ul>
  );
}
