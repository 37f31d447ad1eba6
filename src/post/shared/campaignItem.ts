import type { Campaign, Post } from '#/proto/gen/peltra/campaign_pb';

/** A campaign with its post, as lists use it. */
export interface CampaignItem {
  post: Post;
  campaign: Campaign;
}

/** Drops incomplete items: the backend may leave out either half. */
export const listCampaignItems = (items: readonly Partial<CampaignItem>[]): CampaignItem[] =>
  items.flatMap(({ post, campaign }) => (post && campaign ? { post, campaign } : []));
