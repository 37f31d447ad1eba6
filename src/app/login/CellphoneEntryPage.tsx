/*
 * Asks for a phone number and hands it to the onNumberEntered callback of the route's arguments,
 * so the caller decides what happens next. The text lives in this component, while useTextInput
 * filters it and limits its length. A hint about a number that is too short appears when the user
 * leaves the field or submits, and goes away with the next change.
 */
import { type FormEvent, useRef, useState } from 'react';
import { useFocusAtRest } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { NextButton } from '#/widgets/controls/NextButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { keepCellphone } from '#/widgets/input/copiedNumbers';
import { useTextInput } from '#/widgets/input/useTextInput';
import type { CellphoneEntryArgs } from '../routes';
import { AuthPage } from './AuthPage';
import { cellphoneLength } from './cellphone';
import styles from './login.module.css';

export default function CellphoneEntryPage({ args }: PageProps<CellphoneEntryArgs>) {
  const [cellphone, setCellphone] = useState('');
  // Kept apart from isComplete, because a number is also incomplete during typing, when a hint
  // would only disturb.
  const [isLeftShort, setIsLeftShort] = useState(false);
  const [runNext, isBusy] = useBusyAction(() => args.onNumberEntered(cellphone));
  const field = useRef<HTMLInputElement>(null);
  useFocusAtRest(field);
  const isComplete = cellphone.length === cellphoneLength;
  const { fieldProps } = useTextInput({
    value: cellphone,
    onChange: (text) => {
      setCellphone(text);
      setIsLeftShort(false);
    },
    maxLength: cellphoneLength,
    filter: keepCellphone,
  });

  function checkLength() {
    // An empty field gets no hint, so somebody who just passes through it sees no complaint.
    setIsLeftShort(cellphone !== '' && !isComplete);
  }

  function submit(event: FormEvent) {
    // Otherwise, the browser would send the form itself and reload the page.
    event.preventDefault();
    if (isComplete) runNext();
    else checkLength();
  }

  return (
    <AuthPage title="输入手机号">
      <p className={styles.description}>{args.description}</p>
      <form onSubmit={submit}>
        <label className={styles.cellphone}>
          <span className={styles.countryCode}>+86</span>
          <input
            ref={field}
            className={styles.cellphoneInput}
            type="tel"
            inputMode="tel"
            autoComplete="tel-national"
            enterKeyHint="next"
            aria-label="手机号"
            aria-describedby="cellphone-hint"
            placeholder={args.hint}
            {...fieldProps}
            onBlur={checkLength}
          />
        </label>
        <p id="cellphone-hint" className={styles.fieldHint} role="status">
          {isLeftShort && `请输入${cellphoneLength}位手机号`}
        </p>
        <NextButton className={styles.next} isBusy={isBusy} disabled={!isComplete} />
      </form>
    </AuthPage>
  );
}
