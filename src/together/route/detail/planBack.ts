interface PageFace {
  /** True while cards of markers replace the panel. */
  hasCards: boolean;
  /** True if the page was opened to choose a route from the list. */
  isChooser: boolean;
  isListShown: boolean;
}

export type BackStep = 'closeCards' | 'showList' | 'leave';

/**
 * Decides what "back" does, for buttons and gestures alike: close the card, then show the list, then leave the page.
 */
export function planBack({ hasCards, isChooser, isListShown }: PageFace): BackStep {
  if (hasCards) return 'closeCards';
  return isChooser && !isListShown ? 'showList' : 'leave';
}
