import { type CampaignItem, listCampaignItems } from '#/post/shared/campaignItem';
import type { CuratedPost } from '#/proto/gen/ad_pb';

/** The tabs with all kinds of activity. */
const mixedTagIds = [-1, 347];

export const isMixedTag = (tagId: number) => mixedTagIds.includes(tagId);

interface FeedPlace {
  tagId: number;
  isHomeCity: boolean;
}

export type FeedSlot = 'joinedClubs' | 'curatedPost';

/**
 * There is a slot for one extra card above each card. The slot below the first card belongs to the user's clubs, in the
 * mixed tabs of the user's city. All others belong to the operators.
 */
export function slotAbove(cardIndex: number, { tagId, isHomeCity }: FeedPlace): FeedSlot {
  return cardIndex === 1 && isHomeCity && isMixedTag(tagId) ? 'joinedClubs' : 'curatedPost';
}

/** `slot` is undefined for a campaign from the backend's list. */
export interface FeedCard extends CampaignItem {
  slot?: FeedSlot;
}

export interface SlotCampaigns {
  joinedClubs: readonly CampaignItem[];
  curatedPosts: readonly CuratedPost[];
}

/** Fills the slots between new campaigns. `shown` are the cards above them. The list itself removes duplicates. */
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
