import { peltraClient } from '#/data/clients';
import { ApiCallError } from '#/data/errors';
import {
  FavoriteTargetType,
  type GetCampaignResponse,
  type GetClubLatestCampaignResponse,
  type ListCampaignDetailsResponse,
} from '#/proto/gen/peltra/campaign_reading_pb';
import { type CampaignItem, listCampaignItems } from './campaignItem';

/** A post holds one campaign for each sign-up group; either id leads to it. */
export interface CampaignId {
  /** Goes before the campaign's id. */
  postId?: string;
  campaignId?: string;
}

export function getCampaign({ postId, campaignId }: CampaignId): Promise<GetCampaignResponse> {
  return peltraClient().callGetCampaign(postId ? { postId } : { campaignId });
}

/** For a list that shows the campaign already; nothing when it is gone. */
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

/** The one that people can join next; without a post when the club plans none. */
export function getClubLatestCampaign(clubId: string): Promise<GetClubLatestCampaignResponse> {
  return peltraClient().callGetClubLatestCampaign({ clubId });
}

/** Remembers that the person has looked at a post. Nobody waits for it. */
export function recordPostFavorite(postId: string): void {
  const request = {
    targetType: FavoriteTargetType.POST,
    targetId: postId,
  };
  peltraClient()
    .callCreateFavorite(request)
    .catch((error) => console.debug('post not remembered', error));
}
