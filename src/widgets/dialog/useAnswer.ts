import { useRef } from 'react';
import { navigation } from '#/navigation/navigator';
import type { ConfirmDialogButton } from './confirmDialog';

/** Closes the dialog with an answer, once: a second tap must not close the page beneath. */
export function useAnswer(): (answer: ConfirmDialogButton) => void {
  const hasAnswered = useRef(false);
  return (answer) => {
    if (hasAnswered.current) return;
    hasAnswered.current = true;
    navigation.popPagesWithResult(answer);
  };
}
