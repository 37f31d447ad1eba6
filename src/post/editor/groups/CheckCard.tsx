import { Lock } from 'lucide-react';
import offUrl from '#/widgets/assets/checkbox_off.svg';
import onUrl from '#/widgets/assets/checkbox_on.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import styles from './groups.module.css';

interface CheckCardProps {
  title: string;
  note: string;
  isChecked: boolean;
  /** A locked card still accepts taps, to say why it can't be changed. */
  isLocked?: boolean;
  onToggle: () => unknown;
  className?: string;
}

/** A checkbox on a card of its own. */
export function CheckCard({
  title,
  note,
  isChecked,
  isLocked,
  onToggle,
  className = '',
}: CheckCardProps) {
  const [toggle, isBusy] = useBusyAction(onToggle);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a native box would need a label around both lines
    <button
      type="button"
      role="checkbox"
      className={`${styles.check} ${className}`}
      aria-checked={isChecked}
      aria-busy={isBusy}
      onClick={toggle}
    >
      <span>
        <b>
          {title}
          {isLocked && <Lock size={14} role="img" aria-label="已锁定" />}
        </b>
        <small>{note}</small>
      </span>
      <AssetIcon src={isChecked ? onUrl : offUrl} size={20} />
    </button>
  );
}
