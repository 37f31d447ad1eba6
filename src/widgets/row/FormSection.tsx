import type { ReactNode } from 'react';
import styles from './formRow.module.css';

interface FormSectionProps {
  title?: ReactNode;
  children: ReactNode;
  /** Draws a hairline between the rows. */
  hasLines?: boolean;
  /** May set `--row-height`, `--row-title`, `--row-value` and `--row-hint` for all its rows. */
  className?: string | undefined;
  /** For a form that is being saved: changes would be lost. */
  inert?: boolean;
}

/** A card with rows that belong together. */
export function FormSection({
  title,
  children,
  hasLines,
  className = '',
  inert,
}: FormSectionProps) {
  return (
    <section className={className} inert={inert}>
      {title && <h2 className={styles.heading}>{title}</h2>}
      <div className={styles.card} data-lines={hasLines}>
        {children}
      </div>
    </section>
  );
}
