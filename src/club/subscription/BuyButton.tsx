import { PillButton } from '#/widgets/controls/PillButton';
import styles from './purchase.module.css';

interface BuyButtonProps {
  children: string;
  onClick: () => unknown;
  disabled?: boolean;
}

/** A dark button with text in a gradient from green to gold. */
export function BuyButton({ children, onClick, disabled }: BuyButtonProps) {
  return (
    <PillButton size="medium" tone="dark" disabled={disabled} onClick={onClick}>
      <span className={disabled ? undefined : styles.golden}>{children}</span>
    </PillButton>
  );
}
