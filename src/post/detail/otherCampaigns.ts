/*
 * Loads up to four unfinished campaigns of the same club to show with a post.
 */
import { peltraClient } from '#/data/clients';
import { CampaignKind, type Post } from '#/proto/gen/peltra/campaign_pb';
import { type CampaignItem, listCampaignItems } from '../shared/campaignItem';

const maxShown = 4;

/** Other campaigns of the club that aren't over. */
export async function loadOtherClubCampaigns({ id, clubId }: Post): Promise<CampaignItem[]> {
  const request = {
    id: clubId,
    pagination: { limit: 20 },
    isFinished: false,
    campaignKind: CampaignKind.CREATE_TEAM,
  };
  const { items } = await peltraClient().callListCampaignsByCreatorId(request);
  // The post itself is removed before the cut, so it doesn't use up one of the four. Up to 20 are
  // requested, which leaves enough to fill its place.
  return listCampaignItems(items)
    .filter(({ post }) => post.id !== id)
    .slice(0, maxShown);
}
