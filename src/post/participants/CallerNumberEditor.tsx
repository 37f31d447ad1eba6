/*
 * Pushes a sheet with a single phone number field and resolves it with the number that was
 * entered. The button and the submitted form both end in confirm, which either shows a toast and
 * leaves the sheet open, or answers with the number. Storing the number and calling from it are
 * left to the code that opened the sheet.
 */
import { type FormEvent, useRef, useState } from 'react';
import { useFocusAtRest } from '#/navigation/pageHooks';
import { NavBackButton } from '#/widgets/controls/NavBackButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { keepCellphone } from '#/widgets/input/copiedNumbers';
import { TextField } from '#/widgets/input/TextField';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { ValueSheet } from '#/widgets/sheet/ValueSheet';
import { showTextToast } from '#/widgets/toast/toasts';
import { findNumberFault, phoneNumberLength } from './callerNumber';
import styles from './participants.module.css';

/**
 * Shared with the sheet that opens this editor, so both carry the same title and notice.
 */
export const callTitle = '使用该号码加密呼叫';
export const callNotice = '为保证服务质量，您的通话可能会被录音';

/** Resolves with the number that the organiser wants to call from. */
export const showCallerNumberEditor = () => pushSheet<string>(<CallerNumberEditor />);

function CallerNumberEditor() {
  // The check waits for confirm, so a half-typed number raises no error.
  const [number, setNumber] = useState('');
  const field = useRef<HTMLInputElement>(null);
  const answer = useAnswer<string>();
  useFocusAtRest(field);

  function confirm() {
    // "23812345678" has 11 digits but gets a toast, because a valid number starts with 1.
    const fault = findNumberFault(number.trim());
    if (fault) showTextToast(fault);
    else answer(number.trim());
  }

  function submit(event: FormEvent) {
    // Otherwise the browser would submit the form itself and load a new page.
    event.preventDefault();
    confirm();
  }

  return (
    <form onSubmit={submit}>
      <ValueSheet title={callTitle} back={<NavBackButton />} next={null}>
        <div className={styles.editor}>
          <p className={styles.notice}>{callNotice}</p>
          <TextField
            ref={field}
            className={styles.field}
            value={number}
            onChange={setNumber}
            filter={keepCellphone}
            maxLength={phoneNumberLength}
            inputMode="tel"
            autoComplete="tel"
            enterKeyHint="go"
            aria-label="拨号号码"
          />
          <PillButton tone="dark" onClick={confirm}>
            立即呼叫
          </PillButton>
        </div>
      </ValueSheet>
    </form>
  );
}
