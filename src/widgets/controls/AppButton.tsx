import styles from './buttons.module.css';

interface AppButtonProps {
  children: string;
  /** Without `onClick` the button submits the form around it. */
  onClick?: () => unknown;
  kind?: 'normal' | 'primary';
  disabled?: boolean;
}

/** A text button, 65 × 56, for the ends of a sheet's header. */
export function AppButton({ children, onClick, kind = 'normal', disabled }: AppButtonProps) {
  return (
    <button
      type={onClick ? 'button' : 'submit'}
      className={styles.text}
      data-kind={kind}
      disabled={disabled}
      onClick={onClick}
    >
      {children}
    </button>
  );
}
