import type { Campaign, Post } from '#/proto/gen/peltra/campaign_pb';

/** A campaign with the post that tells of it: what every list is made of. */
export interface CampaignItem {
  post: Post;
  campaign: Campaign;
}

/** Those of a backend's answer; it may leave out either half. */
export const listCampaignItems = (items: readonly Partial<CampaignItem>[]): CampaignItem[] =>
  items.flatMap(({ post, campaign }) => (post && campaign ? { post, campaign } : []));
