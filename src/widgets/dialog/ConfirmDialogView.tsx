/*
 * Draws a modal alert with an optional title, a body and one or two buttons. Unless the caller
 * passes handlers, the buttons answer `left` or `right` through `useAnswer`. Only the confirm
 * button goes through `useBusyAction`, so only its further taps are ignored while a promise is
 * pending.
 */
import { useId, useRef } from 'react';
import { useKeyboardRoom } from '#/platform/keyboard/keyboardInset';
import { useBusyAction } from '../controls/useBusyAction';
import type { ConfirmDialogArgs } from './confirmDialog';
import styles from './dialog.module.css';
import { useAnswer } from './useAnswer';

interface ConfirmDialogViewProps extends ConfirmDialogArgs {
  /** Replaces the default, which closes the page with `left`. */
  onCancel?: () => unknown;
  /**
   * Replaces the answer `right`, so the handler itself has to see to closing the dialog.
   */
  onConfirm?: () => unknown;
  /**
   * In pixels. The card also never exceeds 100% of the space around it, so the smaller limit wins.
   */
  maxHeight?: number;
}

/** Centred in the part of the screen above the keyboard. */
export function ConfirmDialogView({
  title,
  message,
  confirmText = '确定',
  cancelText,
  content,
  onCancel,
  onConfirm,
  maxHeight = 300,
}: ConfirmDialogViewProps) {
  const card = useRef<HTMLDivElement>(null);
  const answer = useAnswer();
  const [confirm, isBusy] = useBusyAction(onConfirm ?? (() => answer('right')));
  // An empty title renders no heading, so the message's id then names the dialog instead.
  const titleId = useId();
  const messageId = useId();
  useKeyboardRoom(card);
  return (
    <div className={styles.stage}>
      <div
        ref={card}
        className={styles.card}
        style={{ maxHeight: `min(${maxHeight}px, 100%)` }}
        role="alertdialog"
        aria-modal="true"
        aria-labelledby={title ? titleId : messageId}
        aria-describedby={messageId}
      >
        {title && (
          <h2 id={titleId} className={styles.title}>
            {title}
          </h2>
        )}
        <div id={messageId} className={styles.body}>
          {content ?? (message && <p className={styles.message}>{message}</p>)}
        </div>
        <div className={styles.buttons}>
          {cancelText && (
            <button type="button" onClick={() => (onCancel ? onCancel() : answer('left'))}>
              {cancelText}
            </button>
          )}
          <button type="button" className={styles.confirm} aria-busy={isBusy} onClick={confirm}>
            {confirmText}
          </button>
        </div>
      </div>
    </div>
  );
}
