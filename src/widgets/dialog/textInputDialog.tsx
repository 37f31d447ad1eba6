import { type ComponentProps, useRef, useState } from 'react';
import { navigation } from '#/navigation/navigator';
import { useFocusAtRest, useLeavePage } from '#/navigation/pageHooks';
import { useBusyAction } from '../controls/useBusyAction';
import { TextArea } from '../input/TextArea';
import { ConfirmDialogView } from './ConfirmDialogView';
import styles from './dialog.module.css';
import { useAnswer } from './useAnswer';
import { isUnsavedText, useUnsavedGuard } from './useUnsavedGuard';

export interface TextInputDialogOptions {
  /** Shown above the field. */
  message?: string;
  hint?: string;
  initialValue?: string;
  /** In visible characters: an emoji counts as one. */
  maxLength?: number;
  confirmText?: string;
  cancelText?: string;
  keyboardType?: ComponentProps<'textarea'>['inputMode'];
  /** Called before the dialog closes. If it resolves with false, the dialog and its text stay. */
  save?: (text: string) => Promise<boolean>;
}

/** Resolves with the text, which may be empty, or with undefined if the user cancels. */
export function showTextInputDialog(
  title: string,
  options: TextInputDialogOptions = {},
): Promise<string | undefined> {
  return navigation.pushOverlay<string>(<TextInputDialog title={title} {...options} />, {
    barrier: 'var(--color-barrier)',
  });
}

/** For a dialog with a location of its own. */
export function TextInputDialog({
  title,
  message,
  hint = '请输入内容',
  initialValue = '',
  maxLength = 50,
  confirmText,
  cancelText = '取消',
  keyboardType,
  save,
}: TextInputDialogOptions & { title: string }) {
  const [text, setText] = useState(initialValue);
  const field = useRef<HTMLTextAreaElement>(null);
  const answer = useAnswer<string>();
  const leavePage = useLeavePage();
  useFocusAtRest(field);

  const [confirm, isBusy] = useBusyAction(async () => {
    if (!save || (await save(text))) answer(text);
  });
  useUnsavedGuard(isUnsavedText(text, initialValue), isBusy);

  return (
    <ConfirmDialogView
      title={title}
      message=""
      confirmText={confirmText}
      cancelText={cancelText}
      onConfirm={confirm}
      onCancel={leavePage}
      content={
        <>
          {message && <p className={styles.message}>{message}</p>}
          <TextArea
            ref={field}
            className={styles.field}
            value={text}
            onChange={setText}
            maxLength={maxLength}
            placeholder={hint}
            aria-label={title}
            inputMode={keyboardType}
            // Text that is typed while saving would be lost.
            readOnly={isBusy}
          />
        </>
      }
    />
  );
}
