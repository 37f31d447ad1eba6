import type { ReactNode } from 'react';
import styles from './decoration.module.css';

interface BreathingFadeProps {
  /** Milliseconds before the first fade. */
  delay: number;
  children: ReactNode;
}

/** Fades its children to half and back in a loop. */
export function BreathingFade({ delay, children }: BreathingFadeProps) {
  return (
    <div className={styles.breathing} style={{ animationDelay: `${delay}ms` }}>
      {children}
    </div>
  );
}
