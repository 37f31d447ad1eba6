/*
 * Lets the user enter a number with on-screen buttons or a hardware keyboard. Both ways lead to
 * the same `press` and `erase`, which edit a text; it becomes a number only on confirming. An
 * optional `save` then decides whether the sheet answers.
 */
import { Delete } from 'lucide-react';
import { useEffectEvent, useLayoutEffect, useState } from 'react';
import { usePageVisibility } from '#/navigation/pageHooks';
import { AppButton } from '../controls/AppButton';
import { useBusyAction } from '../controls/useBusyAction';
import { useAnswer } from '../dialog/useAnswer';
import { KeypadAmountDisplay } from './KeypadAmountDisplay';
import styles from './keypad.module.css';
import { pushSheet } from './Sheet';
import { typeKey } from './typeKey';
import { ValueSheet } from './ValueSheet';

interface NumericKeypadSheetOptions {
  /** Shown while the number is empty. */
  hint: string;
  /** Adds a decimal point to the keypad. */
  hasDecimals?: boolean;
  initialValue?: number | undefined;
  /** Runs before the sheet closes. When it resolves with `false`, the sheet stays open and keeps the number. */
  save?: (value: number) => Promise<boolean>;
}

/** Asks for a number on the app's own keypad. */
export function showNumericKeypadSheet(
  title: string,
  options: NumericKeypadSheetOptions,
): Promise<number | undefined> {
  return pushSheet<number>(<NumericKeypadSheet title={title} {...options} />);
}

const digits = [...'123456789'];

function NumericKeypadSheet({
  title,
  hint,
  hasDecimals,
  initialValue,
  save,
}: NumericKeypadSheetOptions & { title: string }) {
  // Kept as text, because a number can't hold unfinished input such as "12." or an empty field. An
  // initial 0 becomes "0", while undefined leaves the field empty and shows the hint.
  const [entered, setEntered] = useState(initialValue === undefined ? '' : String(initialValue));
  const answer = useAnswer<number>();
  // `Number('')` is 0, so the confirm button is disabled while nothing is entered. Otherwise an
  // empty field would be answered as 0.
  const [confirm] = useBusyAction(async () => {
    const value = Number(entered);
    if (!save || (await save(value))) answer(value);
  });
  // Updates from the latest text, so two quick presses both count even before a new render.
  const press = (key: string) =>
    // A digit replaces the initial 0.
    setEntered((text) => typeKey(initialValue === 0 && text === '0' ? '' : text, key));
  // Turns "12.5" into "12." and leaves an empty text empty.
  const erase = () => setEntered((text) => text.slice(0, -1));
  const isInFront = usePageVisibility();
  // As an effect event it sees the current props and visibility, although the listener is added
  // only once.
  const handleKey = useEffectEvent(({ key }: KeyboardEvent) => {
    // The listener is on the window, so it also hears keys that are typed while another page is in
    // front.
    if (!isInFront) return;
    // The pattern needs exactly one digit, so key names such as "F1" don't match. The point
    // follows the same condition as its button.
    if (/^\d$/.test(key) || (key === '.' && hasDecimals)) press(key);
    else if (key === 'Backspace') erase();
  });
  // The cleanup removes the very function that was added; without it, keys would still reach a
  // closed sheet.
  useLayoutEffect(() => {
    addEventListener('keydown', handleKey);
    return () => removeEventListener('keydown', handleKey);
  }, []);
  return (
    <ValueSheet
      title={title}
      next={
        <AppButton kind="primary" disabled={!entered} onClick={confirm}>
          确定
        </AppButton>
      }
    >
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
        <button type="button" aria-label="删除" onClick={erase}>
          <Delete size={28} strokeWidth={1.8} aria-hidden />
        </button>
      </div>
    </ValueSheet>
  );
}
