/*
 * Puts a heading in the post page's section style above whatever children it is given.
 */
import type { ReactNode } from 'react';
import styles from './postDetail.module.css';

interface SectionCardProps {
  title: string;
  children: ReactNode;
}

export function SectionCard({ title, children }: SectionCardProps) {
  return (
    <section>
      <h2 className={styles.sectionTitle}>{title}</h2>
      {children}
    </section>
  );
}
