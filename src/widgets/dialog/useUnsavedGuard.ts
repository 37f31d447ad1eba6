import { useBackGuard, useClosePage } from '#/navigation/pageHooks';
import { showConfirmDialog } from './confirmDialog';

/** From this length on, a text is worth a question before it is lost. */
const minTextLength = 30;

/**
 * While there is input that closing the calling page or sheet would lose, each way back asks first.
 * `discard` runs when the person agrees.
 */
export function useUnsavedGuard(hasInput: boolean, discard?: () => unknown): void {
  const close = useClosePage();
  useBackGuard(async () => {
    if (!(await confirmLoss())) return;
    await discard?.();
    await close();
  }, hasInput);
}

/** For a page that does more than ask before it closes. */
export const confirmLoss = async (): Promise<boolean> =>
  (await showConfirmDialog('返回上一步会丢失当前填写的内容，是否返回？')) === 'right';

/** For `useUnsavedGuard`: whether the person has written a text that takes effort to write again. */
export const isUnsavedText = (text: string, savedText = ''): boolean =>
  text !== savedText && text.trim().length >= minTextLength;
