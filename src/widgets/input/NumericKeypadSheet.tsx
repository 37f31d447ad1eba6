/*
 * Lets a person enter a number with on-screen keys. The entry is kept as text, so that unfinished
 * input can be shown and edited, and `typeKey` decides what each key makes of it. Confirming
 * converts the text to a number, while cancelling calls `onResult` without one.
 */
import { Delete } from 'lucide-react';
import { useState } from 'react';
import { AppButton } from '../controls/AppButton';
import { KeypadAmountDisplay } from './KeypadAmountDisplay';
import styles from './sheetContents.module.css';
import { typeKey } from './typeKey';

interface NumericKeypadSheetProps {
  title: string;
  /** Shown while nothing is entered. */
  hint: string;
  /** Offers a decimal point. */
  hasDecimals?: boolean;
  initialValue?: number;
  /** Told nothing when the person cancels. */
  onResult: (value?: number) => void;
}

const digits = [...'123456789'];

export function NumericKeypadSheet({
  title,
  hint,
  hasDecimals,
  initialValue,
  onResult,
}: NumericKeypadSheetProps) {
  // An `initialValue` of 0 becomes the text "0", which counts as entered and can be confirmed.
  // Only the empty text disables the confirm button.
  const [entered, setEntered] = useState(initialValue === undefined ? '' : String(initialValue));
  // Works on the latest text, not on that of the last render, so two quick presses both count.
  const press = (key: string) => setEntered((text) => typeKey(text, key));
  return (
    <div className={styles.keypad}>
      <header className={styles.header}>
        <AppButton onClick={() => onResult()}>取消</AppButton>
        <h2>{title}</h2>
        <AppButton kind="primary" disabled={!entered} onClick={() => onResult(Number(entered))}>
          确定
        </AppButton>
      </header>
      <KeypadAmountDisplay hint={hint} value={entered} />
      <div className={styles.keys}>
        {digits.map((digit) => (
          <button key={digit} type="button" onClick={() => press(digit)}>
            {digit}
          </button>
        ))}
        {hasDecimals ? (
          <button type="button" aria-label="小数点" onClick={() => press('.')}>
            .
          </button>
        ) : (
          <span />
        )}
        <button type="button" onClick={() => press('0')}>
          0
        </button>
        <button
          type="button"
          aria-label="删除"
          onClick={() => setEntered((text) => text.slice(0, -1))}
        >
          <Delete size={28} strokeWidth={1.8} aria-hidden />
        </button>
      </div>
    </div>
  );
}
