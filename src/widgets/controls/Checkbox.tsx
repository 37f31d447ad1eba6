/*
 * Renders a native checkbox with an off and an on picture in the chosen tone. The label around
 * them makes a tap on either picture toggle the input. A change goes through
 * `useOptimisticChoice`, which shows it before the owner has answered.
 */
import darkOffUrl from '../assets/checkbox_dark_off.svg';
import darkOnUrl from '../assets/checkbox_dark_on.svg';
import offUrl from '../assets/checkbox_off.svg';
import onUrl from '../assets/checkbox_on.svg';
import styles from './toggles.module.css';
import { useOptimisticChoice } from './useOptimisticChoice';

interface CheckboxProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  /** The accessible name. */
  name: string;
  tone?: 'green' | 'dark';
  size?: number;
  disabled?: boolean;
}

export function Checkbox({
  checked,
  onChange,
  name,
  tone = 'green',
  size = 24,
  disabled,
}: CheckboxProps) {
  const isDark = tone === 'dark';
  // If `checked` is still false after a tap, the box shows true, then falls back to false.
  const [isShownChecked, choose] = useOptimisticChoice(checked, onChange);
  return (
    <label className={styles.checkbox}>
      <input
        type="checkbox"
        checked={isShownChecked}
        aria-label={name}
        disabled={disabled}
        onChange={(event) => choose(event.currentTarget.checked)}
      />
      <img src={isDark ? darkOffUrl : offUrl} width={size} height={size} alt="" />
      <img
        className={styles.mark}
        src={isDark ? darkOnUrl : onUrl}
        width={size}
        height={size}
        alt=""
      />
    </label>
  );
}
