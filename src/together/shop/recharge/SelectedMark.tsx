/*
 * Draws the check mark shared by plan tiles and payment methods. It is hidden from screen readers,
 * as aria-checked already tells the state.
 */
import { Check } from 'lucide-react';
import styles from './recharge.module.css';

export const SelectedMark = () => (
  <span className={styles.mark}>
    <Check size={14} strokeWidth={3} aria-hidden />
  </span>
);
