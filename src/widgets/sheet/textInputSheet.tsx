import { type FormEvent, type HTMLAttributes, useRef } from 'react';
import { useFocusAtRest } from '#/navigation/pageHooks';
import { AppButton } from '../controls/AppButton';
import { useBusyAction } from '../controls/useBusyAction';
import { useAnswer } from '../dialog/useAnswer';
import { isUnsavedText, useUnsavedGuard } from '../dialog/useUnsavedGuard';
import { TextArea } from '../input/TextArea';
import { TextField } from '../input/TextField';
import { showTextToast } from '../toast/toasts';
import { pushSheet } from './Sheet';
import styles from './sheet.module.css';
import { useDraftText } from './useDraftText';
import { ValueSheet } from './ValueSheet';

interface TextInputSheetOptions {
  keyboardType?: HTMLAttributes<HTMLInputElement>['inputMode'];
  saveText?: string;
  hint?: string;
  maxLength?: number;
  /** Removes characters that are not allowed. Only for a field with one line. */
  filter?: ((text: string) => string) | undefined;
  initialValue?: string;
  /** By default an empty text is refused. */
  canBeEmpty?: boolean;
  /** A field with several lines and a counter. */
  isLong?: boolean;
  /** Stores the text under this name, so that it survives an ended session. For texts that take effort. */
  draftName?: string;
  /** Runs before the sheet closes. When it resolves with `false`, the sheet stays open and keeps the text. */
  save?: (text: string) => Promise<boolean>;
}

/** Resolves with the text, or with undefined after a cancel. */
export function showTextInputSheet(
  title: string,
  options: TextInputSheetOptions = {},
): Promise<string | undefined> {
  return pushSheet<string>(<TextInputSheet title={title} {...options} />);
}

function TextInputSheet({
  title,
  keyboardType = 'text',
  saveText = '保存',
  hint = '请输入内容',
  maxLength = 50,
  filter,
  initialValue = '',
  canBeEmpty = false,
  isLong = false,
  draftName,
  save,
}: TextInputSheetOptions & { title: string }) {
  const [text, setText, send] = useDraftText(initialValue, draftName);
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const answer = useAnswer<string>();

  useFocusAtRest(field);

  const [confirm, isBusy] = useBusyAction(async () => {
    if (!text.trim() && !canBeEmpty) {
      showTextToast('请填写输入框内容');
      field.current?.focus({ preventScroll: true });
      return;
    }
    if (save && !(await send(save))) return;
    field.current?.blur();
    answer(text);
  });
  useUnsavedGuard(isUnsavedText(text, initialValue), isBusy);

  function submit(event: FormEvent) {
    event.preventDefault();
    confirm();
  }

  const fieldProps = {
    ref: field,
    value: text,
    onChange: setText,
    maxLength,
    placeholder: hint,
    'aria-label': title,
    // Text that is typed while saving would be lost.
    readOnly: isBusy,
  };
  return (
    <form onSubmit={submit} aria-busy={isBusy}>
      <ValueSheet title={title} next={<AppButton kind="primary">{saveText}</AppButton>}>
        <div className={styles.field}>
          {isLong ? (
            <TextArea {...fieldProps} hasCounter />
          ) : (
            <TextField
              {...fieldProps}
              filter={filter}
              inputMode={keyboardType}
              enterKeyHint="done"
            />
          )}
        </div>
      </ValueSheet>
    </form>
  );
}
