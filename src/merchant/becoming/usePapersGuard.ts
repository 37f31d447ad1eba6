/*
 * Guards a form against being left by accident: with input on an active page, leaving needs
 * consent and deletes the draft before the page closes. Otherwise it closes at once.
 */
import { useBackGuard, useClosePage } from '#/navigation/pageHooks';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import type { MerchantPapersModel } from './MerchantPapersModel';
import { hasMerchantFormInput } from './papers';

/** Asks before a page forgets what has been filled in. Returns what its back button does. */
export function usePapersGuard(model: MerchantPapersModel, isActive = true): () => Promise<void> {
  const close = useClosePage();
  const needsConsent = isActive && hasMerchantFormInput(model.papers);
  const [leave] = useBusyAction(async () => {
    if (needsConsent) {
      const answer = await showConfirmDialog('返回上一步会丢失当前填写的内容，是否返回？');
      // Any other answer keeps both the page and the draft.
      if (answer !== 'right') return;
      await model.forget();
    }
    await close();
  });
  useBackGuard(leave, needsConsent);
  return leave;
}
