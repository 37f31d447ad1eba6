import { ChevronRight } from 'lucide-react';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import styles from './settings.module.css';

interface SettingsMenuRowProps {
  title: string;
  onClick: () => unknown;
  /** How the matter stands at present. */
  detail?: string;
  /** Something that began elsewhere still runs: the row takes no taps. */
  isWaiting?: boolean;
}

/** A line of the settings that opens a page or starts something. */
export function SettingsMenuRow({ title, onClick, detail, isWaiting }: SettingsMenuRowProps) {
  const [run, isBusy] = useBusyAction(onClick);
  return (
    <button
      type="button"
      className={styles.row}
      onClick={run}
      disabled={isWaiting}
      aria-busy={isBusy || isWaiting}
    >
      <span className={styles.title}>{title}</span>
      {detail && <span className={styles.detail}>{detail}</span>}
      <ChevronRight className={styles.arrow} size={16} aria-hidden />
    </button>
  );
}
