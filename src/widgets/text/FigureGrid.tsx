import type { ReactNode } from 'react';
import styles from './figureGrid.module.css';

export interface Figure {
  caption: string;
  value: ReactNode;
  onClick?: () => unknown;
}

interface FigureGridProps {
  figures: readonly Figure[];
  /** At most so many beside each other; all of them when nothing is said. */
  columns?: number;
  /** May set `--figure-value`, a font, and `--figure-caption`, a colour. */
  className?: string;
}

/** Numbers with captions. On a narrow screen, and with large letters, they take another line. */
export function FigureGrid({ figures, columns = figures.length, className = '' }: FigureGridProps) {
  return (
    <ul className={`${styles.grid} ${className}`} style={{ '--columns': columns }}>
      {figures.map(({ caption, value, onClick }) => (
        <li key={caption}>
          <FigureBox onClick={onClick}>
            <strong>{value}</strong>
            <small>{caption}</small>
          </FigureBox>
        </li>
      ))}
    </ul>
  );
}

function FigureBox({ onClick, children }: { onClick: Figure['onClick']; children: ReactNode }) {
  if (!onClick) return <div className={styles.figure}>{children}</div>;
  return (
    <button type="button" className={styles.figure} onClick={onClick}>
      {children}
    </button>
  );
}
