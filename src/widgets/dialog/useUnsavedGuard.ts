import { useBackGuard, useClosePage } from '#/navigation/pageHooks';
import { showConfirmDialog } from './confirmDialog';

/** Closing asks for confirmation only if the text has at least this length. */
const minTextLength = 30;

/** Asks for confirmation before the page closes with unsaved input. Calls `discard` if the user agrees. */
export function useUnsavedGuard(hasInput: boolean, discard?: () => unknown): void {
  const close = useClosePage();
  useBackGuard(async () => {
    if (!(await confirmLoss())) return;
    await discard?.();
    await close();
  }, hasInput);
}

/** Use it directly if the page needs its own guard. */
export const confirmLoss = async (): Promise<boolean> =>
  (await showConfirmDialog('返回上一步会丢失当前填写的内容，是否返回？')) === 'right';

/** Returns true if the text has changed and is long enough for a warning. */
export const isUnsavedText = (text: string, savedText = ''): boolean =>
  text !== savedText && text.trim().length >= minTextLength;
