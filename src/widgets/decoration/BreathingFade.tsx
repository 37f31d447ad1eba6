import type { ReactNode } from 'react';
import styles from './decoration.module.css';

interface BreathingFadeProps {
  /** Milliseconds until the first breath. */
  delay: number;
  children: ReactNode;
}

/** Fades what it holds to half and back, for as long as it is shown. */
export function BreathingFade({ delay, children }: BreathingFadeProps) {
  return (
    <div className={styles.breathing} style={{ animationDelay: `${delay}ms` }}>
      {children}
    </div>
  );
}
