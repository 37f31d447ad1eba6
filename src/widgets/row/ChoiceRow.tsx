import type { ReactNode } from 'react';
import forbiddenUrl from '../assets/checkbox_forbid.svg';
import offUrl from '../assets/checkbox_off.svg';
import onUrl from '../assets/checkbox_on.svg';
import { AssetIcon } from '../controls/AssetIcon';
import styles from './choiceRow.module.css';

interface ChoiceRowProps {
  children: ReactNode;
  /** Explains the choice below its name. */
  note?: string;
  isChosen: boolean;
  /** Also told of a tap on what is chosen already. */
  onChoose: () => void;
  disabled?: boolean;
}

/** One of several choices that exclude each other. They stand in a `radiogroup` with a name. */
export function ChoiceRow({ children, note, isChosen, onChoose, disabled }: ChoiceRowProps) {
  const markUrl = isChosen ? onUrl : offUrl;
  return (
    // An arrow key chooses a native radio button at once, and many a sheet closes with the choice.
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
