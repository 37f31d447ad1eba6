import type { Campaign, Post } from '#/proto/gen/peltra/campaign_pb';

/** A campaign with the post that tells of it: what every list is made of. */
export interface CampaignItem {
  post: Post;
  campaign: Campaign;
}

/** The backend may leave out either. */
export const isComplete = <Item extends Partial<CampaignItem>>(
  item: Item,
): item is Item & CampaignItem => item.post !== undefined && item.campaign !== undefined;
