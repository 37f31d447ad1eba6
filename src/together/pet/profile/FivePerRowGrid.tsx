import { Children, type ReactNode } from 'react';
import styles from './feedingPanel.module.css';

/** Rows of five items. The last row is centred. */
export function FivePerRowGrid({ children }: { children: ReactNode }) {
  return (
    <ul className={styles.fivePerRow}>
      {Children.map(children, (child) => (
        <li>{child}</li>
      ))}
    </ul>
  );
}
