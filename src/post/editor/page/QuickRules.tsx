/*
 * Renders two fixed lines, each an icon beside its text; the icons are hidden from screen readers,
 * since the text carries the meaning.
 */
import { CalendarDays, ShieldCheck } from 'lucide-react';
import styles from './editor.module.css';

/** The fixed rules of the quick template. */
export function QuickRules() {
  return (
    <ul className={styles.rules}>
      <li>
        <CalendarDays size={16} aria-hidden />
        <span>报名截止: 活动开始之前可报名</span>
      </li>
      <li>
        <ShieldCheck size={16} aria-hidden />
        <span>退款政策: 活动开始前24小时免费退还</span>
      </li>
    </ul>
  );
}
