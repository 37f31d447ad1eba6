interface PageFace {
  /** The card of a marker stands in the panel's place. */
  hasCards: boolean;
  /** The page was opened to choose from the list. */
  isChooser: boolean;
  isListShown: boolean;
}

export type BackStep = 'closeCards' | 'showList' | 'leave';

/** Every kind of back takes the same steps: from the marker's card to the panel, to the list, and out. */
export function planBack({ hasCards, isChooser, isListShown }: PageFace): BackStep {
  if (hasCards) return 'closeCards';
  return isChooser && !isListShown ? 'showList' : 'leave';
}
