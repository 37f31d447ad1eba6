import { useLayoutEffect, useRef } from 'react';
import { useBackGuard, useClosePage } from '#/navigation/pageHooks';
import { getToastState, showLoadingToast, showTextToast } from '../toast/toasts';
import { showConfirmDialog } from './confirmDialog';

/** Closing asks for confirmation only if the text has at least this length. */
const minTextLength = 30;

/**
 * Asks for confirmation before the page closes with unsaved input. Calls `discard` if the user agrees. While `isSending`
 * is true, the page stays open instead: the request can't be taken back.
 */
export function useUnsavedGuard(
  hasInput: boolean,
  isSending = false,
  discard?: () => unknown,
): void {
  const close = useClosePage();
  const isStillSending = useRef(isSending);
  useLayoutEffect(() => {
    isStillSending.current = isSending;
  });
  useBackGuard(async () => {
    // The request may also begin while the question is open, for instance after an upload.
    if (!isStillSending.current && !(await confirmLoss())) return;
    if (isStillSending.current) return tellStillSending();
    await discard?.();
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
