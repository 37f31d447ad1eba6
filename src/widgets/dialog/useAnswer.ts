import { useClosePage } from '#/navigation/pageHooks';
import type { ConfirmDialogButton } from './confirmDialog';

/** Closes the page, dialog or sheet with an answer, or without one. */
export function useAnswer<Answer = ConfirmDialogButton>(): (answer?: Answer) => void {
  return useClosePage<Answer>();
}
