import { peltraClient } from '#/data/clients';
import { CampaignKind, type Post } from '#/proto/gen/peltra/campaign_pb';
import { type CampaignItem, listCampaignItems } from '../shared/campaignItem';

const mostShown = 4;

/** What else the club plans. */
export async function loadOtherClubCampaigns({ id, clubId }: Post): Promise<CampaignItem[]> {
  const request = {
    id: clubId,
    pagination: { limit: 20 },
    isFinished: false,
    campaignKind: CampaignKind.CREATE_TEAM,
  };
  const { items } = await peltraClient().callListCampaignsByCreatorId(request);
  return listCampaignItems(items)
    .filter(({ post }) => post.id !== id)
    .slice(0, mostShown);
}
