import type { ReactNode } from 'react';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './filterPanel.module.css';

interface FilterPanelProps {
  name: string;
  /** The upper edge of the panel, in points from the top of the screen. */
  top: number;
  onClose: () => void;
  onReset: () => void;
  onConfirm: () => void;
  children: ReactNode;
}

/** A panel below the filter bar, which stays visible. */
export function FilterPanel({
  name,
  top,
  onClose,
  onReset,
  onConfirm,
  children,
}: FilterPanelProps) {
  return (
    <div className={styles.page} style={{ '--panel-top': `${top}px` }}>
      <button type="button" className={styles.barrier} aria-label="关闭" onClick={onClose} />
      <div className={styles.window}>
        <section className={styles.panel} role="dialog" aria-modal="true" aria-label={name}>
          <div className={styles.content}>{children}</div>
          <div className={styles.actions}>
            <button type="button" className={styles.reset} onClick={onReset}>
              重置
            </button>
            <PillButton tone="dark" className={styles.confirm} onClick={onConfirm}>
              确定
            </PillButton>
          </div>
        </section>
      </div>
    </div>
  );
}
