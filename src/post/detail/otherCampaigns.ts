import { create } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { type Campaign, CampaignKind, type Post } from '#/proto/gen/peltra/campaign_pb';
import {
  ListCampaignsByCreatorIdRequestSchema,
  type ListCampaignsByCreatorIdResponse_Item,
} from '#/proto/gen/peltra/campaign_reading_pb';

const mostShown = 4;

export interface OtherCampaignItem {
  post: Post;
  campaign: Campaign;
}

/** What else the club plans. */
export async function loadOtherClubCampaigns({ id, clubId }: Post): Promise<OtherCampaignItem[]> {
  const request = create(ListCampaignsByCreatorIdRequestSchema, {
    id: clubId,
    pagination: { limit: 20 },
    isFinished: false,
    campaignKind: CampaignKind.CREATE_TEAM,
  });
  const { items } = await peltraClient().callListCampaignsByCreatorId(request);
  return items
    .filter(isComplete)
    .filter(({ post }) => post.id !== id)
    .slice(0, mostShown);
}

function isComplete(
  item: ListCampaignsByCreatorIdResponse_Item,
): item is ListCampaignsByCreatorIdResponse_Item & OtherCampaignItem {
  return item.post !== undefined && item.campaign !== undefined;
}
