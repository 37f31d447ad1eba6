import { useRef } from 'react';
import { navigation } from '#/navigation/navigator';
import type { ConfirmDialogButton } from './confirmDialog';

/**
 * Closes the page, dialog or sheet with an answer, or without one. Once: a second tap must not close the
 * page beneath.
 */
export function useAnswer<Answer = ConfirmDialogButton>(): (answer?: Answer) => void {
  const hasAnswered = useRef(false);
  return (answer) => {
    if (hasAnswered.current) return;
    hasAnswered.current = true;
    navigation.popOrGoHome(answer);
  };
}
