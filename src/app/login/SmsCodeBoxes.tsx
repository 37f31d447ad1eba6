import { useLayoutEffect, useRef } from 'react';
import { useFocusAtRest } from '#/navigation/pageHooks';
import styles from './login.module.css';
import { smsCodeLength } from './SmsVerifyViewModel';

interface SmsCodeBoxesProps {
  code: string;
  onChange: (code: string) => void;
}

const positions = Array.from({ length: smsCodeLength }, (_, index) => index);

/** Four boxes show what the invisible field above them holds. */
export function SmsCodeBoxes({ code, onChange }: SmsCodeBoxesProps) {
  const field = useRef<HTMLInputElement>(null);

  useFocusAtRest(field);

  // The field keeps its own text, so that no redraw disturbs the keyboard; only clearing comes from outside.
  useLayoutEffect(() => {
    if (field.current && field.current.value !== code) field.current.value = code;
  });

  function changeCode(text: string) {
    if (text.length === smsCodeLength) field.current?.blur();
    onChange(text);
  }

  /** The caret can't be seen, so it stays where deleting and typing go on. */
  function keepCaretAtEnd(input: HTMLInputElement) {
    const { selectionStart, selectionEnd, value } = input;
    if (selectionStart === selectionEnd && selectionEnd !== value.length) {
      input.setSelectionRange(value.length, value.length);
    }
  }

  return (
    <div className={styles.code}>
      {positions.map((position) => (
        <span key={position} className={styles.codeBox} aria-hidden="true">
          {code[position] ?? (position === code.length && <span className={styles.codeCursor} />)}
        </span>
      ))}
      <input
        ref={field}
        className={styles.codeInput}
        type="text"
        inputMode="numeric"
        autoComplete="one-time-code"
        maxLength={smsCodeLength}
        aria-label="请输入四位数字验证码"
        onChange={(event) => changeCode(event.target.value)}
        onSelect={(event) => keepCaretAtEnd(event.currentTarget)}
      />
    </div>
  );
}
