import type { ReactNode } from 'react';
import styles from './formRow.module.css';

interface FormSectionProps {
  title?: ReactNode;
  children: ReactNode;
  /** Shows thin lines between the rows. */
  hasLines?: boolean;
  /** The class may set `--row-height`, `--row-title`, `--row-value` and `--row-hint` for all rows. */
  className?: string | undefined;
  /** Disables the section while the form is being saved: later changes would be lost. */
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
