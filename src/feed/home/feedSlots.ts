/** The tabs in which everything that goes on in a city is mixed. */
const mixedTagIds = [-1, 347];

export const isMixedTag = (tagId: number) => mixedTagIds.includes(tagId);

export type FeedSlot = 'joinedClubs' | 'curatedPost';

/**
 * Above each card there is room for one more. After the first one stands what the person's own clubs
 * plan: among everything, in the city where the person is. Everywhere else the operators choose.
 */
export function slotAbove(
  cardIndex: number,
  { tagId, isHomeCity }: { tagId: number; isHomeCity: boolean },
): FeedSlot {
  return cardIndex === 1 && isHomeCity && isMixedTag(tagId) ? 'joinedClubs' : 'curatedPost';
}
