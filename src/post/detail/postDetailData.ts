/*
 * Loads what the campaign page shows, and separately what the person may do there. The page data
 * holds the campaign, its post and its ongoing groups. The join statuses are requested by campaign
 * id, and these ids come either from the caller or from the full list of groups, ended ones
 * included. Failures are thrown to the caller.
 */
import { create } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { type Campaign, CampaignStatus, type Post } from '#/proto/gen/peltra/campaign_pb';
import type {
  GetCampaignResponse,
  ListCampaignDetailsResponse_Detail,
} from '#/proto/gen/peltra/campaign_reading_pb';
import {
  type CouldJoinCampaignsResponse,
  CouldJoinCampaignsResponseSchema,
  type ListParticipantStatusResponse,
  ListParticipantStatusResponseSchema,
} from '#/proto/gen/peltra/order_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import {
  type CampaignGroup,
  type CampaignId,
  getCampaign,
  listCampaignDetails,
} from '../shared/campaignQueries';

export interface PostDetailData {
  campaign: Campaign;
  post: Post;
  /** Only ongoing groups, in the organiser's order. */
  groups: readonly CampaignGroup[];
}

export async function loadPostDetailData(id: CampaignId): Promise<PostDetailData> {
  // Not awaited: the page updates when the clubs arrive, and most people have none.
  void getService(UserStateService).refreshStaffClubs();
  // The two requests don't depend on each other, so they run at once. If either fails, the whole
  // load fails.
  const [reading, { details }] = await Promise.all([getCampaign(id), listCampaignDetails(id)]);
  return { ...requireCampaign(reading), groups: details.filter(isOngoing) };
}

/**
 * Both fields are optional in the response. Throwing here lets the rest of the page rely on having
 * them.
 */
function requireCampaign({ campaign, post }: GetCampaignResponse) {
  if (!campaign || !post) throw new AppException('没有找到这个活动');
  return { campaign, post };
}

/**
 * The comparison also proves that `campaignInfo` is set, as a missing one gives undefined, which
 * isn't ONGOING. That is why the result can be typed as `CampaignGroup`.
 */
function isOngoing(group: ListCampaignDetailsResponse_Detail): group is CampaignGroup {
  return group.campaignInfo?.status === CampaignStatus.ONGOING;
}

export interface ParticipantStatusBundle {
  /** The statuses of the groups that the user has signed up for. */
  statuses: ListParticipantStatusResponse;
  /**
   * May lack an entry for a group. `findRefusal` then lets the person go on.
   */
  couldJoin: CouldJoinCampaignsResponse;
}

export async function loadJoinStatuses(campaignIds: string[]): Promise<ParticipantStatusBundle> {
  // Without ids there is nothing to ask, so empty messages are returned without a request, and
  // callers can read `items` as usual.
  if (campaignIds.length === 0) {
    return {
      statuses: create(ListParticipantStatusResponseSchema),
      couldJoin: create(CouldJoinCampaignsResponseSchema),
    };
  }
  // Both requests get the same ids. If one fails, neither result is returned.
  const [statuses, couldJoin] = await Promise.all([
    peltraClient().callListParticipantStatus({ campaignIds }),
    peltraClient().callCouldJoinCampaigns({ campaignIds }),
  ]);
  return { statuses, couldJoin };
}

/** Also of groups that have ended: their people keep the chat. */
export async function loadAllJoinStatuses(id: CampaignId): Promise<ParticipantStatusBundle> {
  // Reads the unfiltered details, not the page's groups, which hold only ongoing ones. A group
  // without `campaignInfo` has no id and is skipped.
  const { details } = await listCampaignDetails(id);
  return loadJoinStatuses(details.flatMap(({ campaignInfo }) => campaignInfo?.id ?? []));
}
