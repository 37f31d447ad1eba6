import { useLayoutEffect, useRef } from 'react';
import { useBackGuard, useClosePage } from '#/navigation/pageHooks';
import { getToastState, hideLoadingToast, showLoadingToast, showTextToast } from '../toast/toasts';
import { showConfirmDialog } from './confirmDialog';

/** Closing asks for confirmation only if the text has at least this length. */
const minTextLength = 30;
/** Nearly all answers come sooner. */
const patienceMs = 10_000;

/**
 * Asks for confirmation before the page closes with unsaved input. Calls `discard` if the user agrees. While `isSending`
 * is true, the page stays open instead: the request can't be taken back. After 10 seconds without an answer, the user may
 * leave, and a draft is kept.
 */
export function useUnsavedGuard(
  hasInput: boolean,
  isSending = false,
  discard?: () => unknown,
): void {
  const close = useClosePage();
  const sentAt = useRef<number>(undefined);
  useLayoutEffect(() => {
    sentAt.current = isSending ? Date.now() : undefined;
  }, [isSending]);
  useBackGuard(async () => {
    // The request may also begin while the question is open, for instance after an upload.
    if (!sentAt.current && !(await confirmLoss())) return;
    if (sentAt.current) {
      if (Date.now() - sentAt.current < patienceMs) return tellStillSending();
      if ((await showConfirmDialog('还不知道是否提交成功，是否返回？')) !== 'right') return;
      // The request has failed meanwhile: the input is still to be sent.
      if (!sentAt.current) return;
      hideLoadingToast();
    } else {
      await discard?.();
    }
    await close();
  }, hasInput || isSending);
}

/** Use it directly if the page needs its own guard. */
export const confirmLoss = async (): Promise<boolean> =>
  (await showConfirmDialog('返回上一步会丢失当前填写的内容，是否返回？')) === 'right';

/** For a page that can't close yet. Brings the loading indicator back after the toast. */
export function tellStillSending(): void {
  const { loading } = getToastState();
  showTextToast('还在提交，请稍等');
  if (loading !== undefined) showLoadingToast({ message: loading, duration: Infinity });
}

/** Returns true if the text has changed and is long enough for a warning. */
export const isUnsavedText = (text: string, savedText = ''): boolean =>
  text !== savedText && text.trim().length >= minTextLength;
