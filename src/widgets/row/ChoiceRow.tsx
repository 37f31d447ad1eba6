import type { ReactNode } from 'react';
import forbiddenUrl from '../assets/checkbox_forbid.svg';
import offUrl from '../assets/checkbox_off.svg';
import onUrl from '../assets/checkbox_on.svg';
import { AssetIcon } from '../controls/AssetIcon';
import styles from './choiceRow.module.css';

interface ChoiceRowProps {
  children: ReactNode;
  /** An explanation below the text. */
  note?: string;
  isChosen: boolean;
  /** Also called for the choice that is already selected. */
  onChoose: () => void;
  disabled?: boolean;
}

/** A radio button as a row. Put the rows into a `radiogroup` with an accessible name. */
export function ChoiceRow({ children, note, isChosen, onChoose, disabled }: ChoiceRowProps) {
  const markUrl = isChosen ? onUrl : offUrl;
  return (
    // Not a native radio button: an arrow key would select it at once, and many sheets close on a selection.
    // biome-ignore lint/a11y/useSemanticElements: see above
    <button
      type="button"
      role="radio"
      className={styles.row}
      aria-checked={isChosen}
      disabled={disabled}
      onClick={onChoose}
    >
      <span className={styles.words}>
        <span className={styles.name}>{children}</span>
        {note && <span className={styles.note}>{note}</span>}
      </span>
      <AssetIcon src={disabled ? forbiddenUrl : markUrl} size={20} />
    </button>
  );
}
