import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { AppException, newNetworkError } from '#/data/errors';
import {
  type CampaignGroup,
  getCampaign,
  listCampaignDetails,
} from '#/post/shared/campaignQueries';
import {
  type Campaign,
  type CampaignStatus,
  InsurancePlanCode,
  type Post,
  type RefundPolicy,
} from '#/proto/gen/peltra/campaign_pb';
import type { ParticipantStatus } from '#/proto/gen/peltra/order_pb';
import { ensureOperationalConfig } from '#/services/operationalConfig';
import { findBoughtGroup } from '#/ticket/shared/findTicket';
import { readFen } from '#/widgets/format/price';
import type { PlaceOrderRouteArgs } from '../routes';
import { loadOrder, type PlacedOrder } from '../shared/placedOrder';

/** The group of a campaign that the user buys. */
export interface OrderCampaignSummary {
  postId: string;
  campaignId: string;
  kind: number;
  coverUrl: string | undefined;
  title: string;
  groupName: string;
  placeName: string;
  organiserName: string;
  /** The price of one ticket, in fen. */
  price: number;
  /** The maximum for one person. 0 for no limit. */
  ticketCountLimit: number;
  allowOverbook: boolean;
  status: CampaignStatus;
  /** The time when joining begins. */
  startJoinTime: Timestamp | undefined;
  joinDeadline: Timestamp | undefined;
  startTime: Timestamp | undefined;
  endTime: Timestamp | undefined;
  quitDeadline: Timestamp | undefined;
  refundPolicy: RefundPolicy | undefined;
  hasInsurance: boolean;
  requireInsurance: boolean;
  /** Empty without a questionnaire. */
  questionnaireId: string;
  requireQuestionnaire: boolean;
  /** True if the organiser may see the phone number. The user must agree first. */
  requireConsent: boolean;
}

/** A group as a page has loaded it. */
export interface LoadedGroup {
  campaign: Campaign | undefined;
  post: Post;
  group: CampaignGroup;
}

export interface PlaceOrderData {
  summary: OrderCampaignSummary;
  remainCount: number;
  /** Free places on the waiting list. */
  remainOverbookCount: number;
  /** True if the order is for places on the waiting list. */
  isWaiting: boolean;
  order?: PlacedOrder | undefined;
  /** The user's orders for this group. */
  knownOrderIds: readonly string[];
}

/** Loads the data of the page, with an unpaid order if there is one: the backend allows no second one beside it. */
export async function loadPlaceOrderData({
  postId,
  campaignId,
  orderId,
}: PlaceOrderRouteArgs): Promise<PlaceOrderData> {
  const [{ campaign, post }, { details }, statuses, config] = await Promise.all([
    getCampaign({ postId, campaignId }),
    listCampaignDetails({ postId, campaignId }),
    listOwnStatuses(campaignId),
    ensureOperationalConfig(),
  ]);
  // The user must know before the order whether the organiser sees their phone number.
  if (!config) throw newNetworkError('no operational configuration');
  const group = details.find(
    (detail): detail is CampaignGroup => detail.campaignInfo?.id === campaignId,
  );
  if (!group || !post) throw new AppException('没有找到这个活动分组');

  const openOrderId = orderId ?? findUnpaid(statuses)?.orderId;
  const [order, boughtGroup] = openOrderId
    ? await Promise.all([loadOrder(openOrderId), findBoughtGroup(openOrderId)])
    : [];
  const ownStatus = statuses.find((status) => status.orderId === order?.id);
  const { remainCount, remainOverbookCount, campaignInfo } = group;
  const { quitDeadline, refundPolicy } = boughtGroup ?? campaignInfo;
  const tag = config.postTags.find(({ id }) => id === post.tagIds[0]);
  return {
    summary: {
      ...summariseGroup({ campaign, post, group }),
      quitDeadline,
      refundPolicy,
      requireConsent: tag?.allowContactUser ?? false,
    },
    remainCount,
    remainOverbookCount,
    isWaiting: order
      ? (ownStatus?.isOverbook ?? false)
      : remainCount <= 0 && campaignInfo.allowOverbook,
    order,
    knownOrderIds: statuses.map((status) => status.orderId),
  };
}

export function summariseGroup({ campaign, post, group }: LoadedGroup) {
  const { UNSPECIFIED, WITH_OUT } = InsurancePlanCode;
  const { campaignInfo, groupName } = group;
  const { kind, title, ticketCountLimit, allowOverbook } = campaignInfo;
  const { startJoinTime, joinDeadline, quitDeadline, refundPolicy } = campaignInfo;
  return {
    postId: post.id,
    campaignId: campaignInfo.id,
    kind,
    title,
    groupName,
    ticketCountLimit,
    allowOverbook,
    status: (campaign ?? campaignInfo).status,
    startJoinTime,
    joinDeadline,
    startTime: campaign?.startTime ?? campaignInfo.startTime,
    endTime: campaign?.endTime ?? campaignInfo.endTime,
    quitDeadline,
    refundPolicy,
    coverUrl: post.images[0]?.url,
    placeName: post.poi?.name ?? '',
    organiserName: post.author?.nickname ?? '',
    price: readFen(campaignInfo.price),
    hasInsurance: ![UNSPECIFIED, WITH_OUT].includes(campaignInfo.insurancePlanCode),
    requireInsurance: campaignInfo.requireInsurance,
    questionnaireId: post.questionnaireId.trim(),
    requireQuestionnaire: post.requireQuestionnaire,
  };
}

export async function listOwnStatuses(campaignId: string): Promise<ParticipantStatus[]> {
  const request = { campaignIds: [campaignId] };
  return (await peltraClient().callListParticipantStatus(request)).items;
}

export const findUnpaid = (statuses: readonly ParticipantStatus[]) =>
  statuses.find(({ isPaid }) => !isPaid);
