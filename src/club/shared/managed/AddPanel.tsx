/*
 * Renders an optional tip and a button labelled with `action`. The plus icon is hidden from screen
 * readers, so that label alone names the button.
 */
import { Plus } from 'lucide-react';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './managedList.module.css';

interface AddPanelProps {
  tip?: string;
  action: string;
  onAdd: () => unknown;
}

/** A button above a list that adds items to it. */
export function AddPanel({ tip, action, onAdd }: AddPanelProps) {
  return (
    <div className={styles.add}>
      {tip && <p>{tip}</p>}
      <PillButton onClick={onAdd}>
        <Plus size={18} strokeWidth={2.5} aria-hidden />
        {action}
      </PillButton>
    </div>
  );
}
