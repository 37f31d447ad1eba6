import { useRef } from 'react';
import { navigation } from '#/navigation/navigator';
import { usePagePresence } from '#/navigation/pageHooks';
import type { ConfirmDialogButton } from './confirmDialog';

/**
 * Closes the page, dialog or sheet with an answer, or without one. Once, and
 * only while it is there: a second tap, or an action that ends later, must not close the page beneath.
 */
export function useAnswer<Answer = ConfirmDialogButton>(): (answer?: Answer) => void {
  const hasAnswered = useRef(false);
  const isPresent = usePagePresence();
  return (answer) => {
    if (hasAnswered.current || !isPresent()) return;
    hasAnswered.current = true;
    navigation.popOrGoHome(answer);
  };
}
