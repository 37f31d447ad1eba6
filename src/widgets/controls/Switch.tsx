import styles from './toggles.module.css';
import { useShownChoice } from './useShownChoice';

interface SwitchProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  /** What is switched, for those who can't see it. */
  name: string;
  disabled?: boolean;
}

export function Switch({ checked, onChange, name, disabled }: SwitchProps) {
  const [isShownChecked, choose] = useShownChoice(checked, onChange);
  return (
    <input
      type="checkbox"
      role="switch"
      className={styles.switch}
      checked={isShownChecked}
      aria-checked={isShownChecked}
      aria-label={name}
      disabled={disabled}
      onChange={(event) => choose(event.currentTarget.checked)}
    />
  );
}
