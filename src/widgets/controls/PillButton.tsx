import type { ReactNode } from 'react';
import styles from './buttons.module.css';
import { useBusyAction } from './useBusyAction';

interface PillButtonProps {
  children: ReactNode;
  /** Further taps are ignored until the returned promise settles. */
  onClick?: () => unknown;
  /** The height: 48, 44 or 32. */
  size?: 'large' | 'medium' | 'small';
  /** `clear` is for dark pictures. */
  tone?: 'accent' | 'dark' | 'plain' | 'clear';
  disabled?: boolean;
  /** For screen readers: whom or what the button is about, when a list repeats its text. */
  about?: string | undefined;
  className?: string;
}

/** The app's filled button. Large and medium ones are as wide as the space they are given. */
export function PillButton({
  children,
  onClick,
  size = 'large',
  tone = 'accent',
  disabled,
  about,
  className = '',
}: PillButtonProps) {
  const [run, isBusy] = useBusyAction(onClick);
  return (
    <button
      type="button"
      className={`${styles.pill} ${className}`}
      data-size={size}
      data-tone={tone}
      disabled={disabled}
      aria-busy={isBusy}
      aria-description={about}
      onClick={run}
    >
      {children}
    </button>
  );
}
