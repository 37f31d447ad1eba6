/*
 * Renders a section's heading: the icon first, the title in an `h2`, then anything the caller
 * nests after it.
 */
import type { ReactNode } from 'react';
import styles from './placeOrder.module.css';

interface SectionHeaderProps {
  icon: ReactNode;
  title: string;
  /** Shown beside the title. */
  children?: ReactNode;
}

export function SectionHeader({ icon, title, children }: SectionHeaderProps) {
  return (
    <header className={styles.header}>
      {icon}
      <h2>{title}</h2>
      {children}
    </header>
  );
}
