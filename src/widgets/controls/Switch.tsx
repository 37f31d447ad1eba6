/*
 * Renders a native checkbox with the switch role, whose state comes from `useOptimisticChoice`.
 */
import styles from './toggles.module.css';
import { useOptimisticChoice } from './useOptimisticChoice';

interface SwitchProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  /** The accessible name. */
  name: string;
  disabled?: boolean;
}

export function Switch({ checked, onChange, name, disabled }: SwitchProps) {
  // The input is controlled by this state, so a tap shows at once but lasts only if the owner
  // changes `checked`.
  const [isShownChecked, choose] = useOptimisticChoice(checked, onChange);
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
