import { peltraClient } from '#/data/clients';
import { ApiCallError } from '#/data/errors';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import {
  FavoriteTargetType,
  type GetCampaignResponse,
  type GetClubLatestCampaignResponse,
  type ListCampaignDetailsResponse,
  type ListCampaignDetailsResponse_Detail,
} from '#/proto/gen/peltra/campaign_reading_pb';
import { type CampaignItem, listCampaignItems } from './campaignItem';

/** A post has one campaign for each sign-up group. Either id finds it. */
export interface CampaignId {
  /** Used instead of `campaignId` if both are set. */
  postId?: string;
  campaignId?: string;
}

/** A sign-up group: a campaign of its own with its price, places and deadline. */
export type CampaignGroup = ListCampaignDetailsResponse_Detail & { campaignInfo: Campaign };

export function getCampaign({ postId, campaignId }: CampaignId): Promise<GetCampaignResponse> {
  return peltraClient().callGetCampaign(postId ? { postId } : { campaignId });
}

/** Reloads an item of a list. Undefined if the campaign is gone. */
export async function findCampaignItem(postId: string): Promise<CampaignItem | undefined> {
  try {
    return listCampaignItems([await getCampaign({ postId })])[0];
  } catch (error) {
    if (error instanceof ApiCallError && error.httpStatus === 404) return undefined;
    throw error;
  }
}

export function listCampaignDetails({
  postId,
  campaignId = '',
}: CampaignId): Promise<ListCampaignDetailsResponse> {
  const choice = postId
    ? { case: 'postId' as const, value: postId }
    : { case: 'campaignId' as const, value: campaignId };
  return peltraClient().callListCampaignDetails({ choice });
}

/** The next campaign that people can join. `post` is undefined if the club plans none. */
export function getClubLatestCampaign(clubId: string): Promise<GetClubLatestCampaignResponse> {
  return peltraClient().callGetClubLatestCampaign({ clubId });
}

/** Records in the background that the person has seen a post. */
export function recordPostFavorite(postId: string): void {
  const request = {
    targetType: FavoriteTargetType.POST,
    targetId: postId,
  };
  peltraClient()
    .callCreateFavorite(request)
    .catch((error) => console.debug('post not remembered', error));
}
