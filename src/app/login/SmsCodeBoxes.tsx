import { useLayoutEffect, useRef } from 'react';
import { useFocusAtRest } from '#/navigation/pageHooks';
import { keepDigits } from '#/widgets/input/copiedNumbers';
import styles from './login.module.css';
import { smsCodeLength } from './SmsVerifyViewModel';

interface SmsCodeBoxesProps {
  code: string;
  onChange: (code: string) => void;
}

const positions = Array.from({ length: smsCodeLength }, (_, index) => index);

/** Shows the text of an invisible field in four boxes. */
export function SmsCodeBoxes({ code, onChange }: SmsCodeBoxesProps) {
  const field = useRef<HTMLInputElement>(null);

  useFocusAtRest(field);

  // An uncontrolled field, since rendering its text would disturb the keyboard. Write to it only when the model changes
  // the code.
  useLayoutEffect(() => {
    if (field.current && field.current.value !== code) field.current.value = code;
  });

  function changeCode(text: string) {
    const typed = keepDigits(text).slice(0, smsCodeLength);
    if (typed.length === smsCodeLength) field.current?.blur();
    onChange(typed);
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
        aria-label="请输入四位数字验证码"
        onChange={(event) => changeCode(event.target.value)}
      />
    </div>
  );
}
