import type { ReactNode } from 'react';
import styles from './buttons.module.css';
import { useBusyAction } from './useBusyAction';

interface IconLabelButtonProps {
  icon: ReactNode;
  /** Without a label the button needs a `name`. */
  label?: ReactNode;
  name?: string;
  /** The side on which the icon stands. */
  placement?: 'left' | 'right' | 'up' | 'down';
  spacing?: number;
  onClick?: () => unknown;
  className?: string;
}

/** An icon with its label. A second tap while the action runs does nothing. */
export function IconLabelButton({
  icon,
  label,
  name,
  placement = 'up',
  spacing = 4,
  onClick,
  className = '',
}: IconLabelButtonProps) {
  const [run, isBusy] = useBusyAction(onClick);
  return (
    <button
      type="button"
      className={`${styles.iconLabel} ${className}`}
      style={{ gap: spacing }}
      data-placement={placement}
      aria-label={name}
      aria-busy={isBusy}
      onClick={run}
    >
      {icon}
      {label !== undefined && <span>{label}</span>}
    </button>
  );
}
