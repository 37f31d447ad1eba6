import { type CampaignItem, listCampaignItems } from '#/post/shared/campaignItem';
import type { CuratedPost } from '#/proto/gen/ad_pb';

/** The tabs in which everything that goes on in a city is mixed. */
const mixedTagIds = [-1, 347];

export const isMixedTag = (tagId: number) => mixedTagIds.includes(tagId);

interface FeedPlace {
  tagId: number;
  isHomeCity: boolean;
}

export type FeedSlot = 'joinedClubs' | 'curatedPost';

/**
 * Above each card there is room for one more. After the first one stands what the person's own clubs
 * plan: among everything, in the city where the person is. Everywhere else the operators choose.
 */
export function slotAbove(cardIndex: number, { tagId, isHomeCity }: FeedPlace): FeedSlot {
  return cardIndex === 1 && isHomeCity && isMixedTag(tagId) ? 'joinedClubs' : 'curatedPost';
}

/** One without a slot stands where the backend's own order has put it. */
export interface FeedCard extends CampaignItem {
  slot?: FeedSlot;
}

export interface SlotCampaigns {
  joinedClubs: readonly CampaignItem[];
  curatedPosts: readonly CuratedPost[];
}

/** Fills the slots of the campaigns that follow the cards `shown`. The list drops what stands twice. */
export function fillSlots(
  shown: readonly FeedCard[],
  campaigns: readonly CampaignItem[],
  place: FeedPlace,
  { joinedClubs, curatedPosts }: SlotCampaigns,
): FeedCard[] {
  const firstIndex = shown.filter(({ slot }) => !slot).length;
  const cards: FeedCard[] = [];
  const isNew = ({ campaign }: CampaignItem) =>
    ![...shown, ...cards].some((card) => card.campaign.id === campaign.id);

  for (const [offset, campaign] of campaigns.entries()) {
    const slot = slotAbove(firstIndex + offset, place);
    const candidates =
      slot === 'joinedClubs'
        ? joinedClubs
        : listCampaignItems(curatedPosts.filter(({ index }) => index === firstIndex + offset));
    const chosen = candidates.find(isNew);
    if (chosen) cards.push({ ...chosen, slot });
    cards.push(campaign);
  }
  return cards;
}
