/*
 * Loads a published campaign and converts it into the drafts that the editor works with.
 * `loadCampaignSource` fetches the campaign, its post and its groups, and `readCampaign` turns
 * them into a draft, groups and media, for an edit or as a copy with new group ids. Each group has
 * its own refund terms, so a refund choice gets into the draft only if all groups agree.
 * `findJoinedGroups` compares a fresh reading with the organiser's state.
 */
import { AppException } from '#/data/errors';
import { areValuesEqual } from '#/data/valueEquality';
import { mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import { generateUuid } from '#/platform/random/generateUuid';
import {
  type Campaign,
  CampaignStatus,
  InsurancePlanCode,
  type Post,
} from '#/proto/gen/peltra/campaign_pb';
import type { ListCampaignDetailsResponse_Detail } from '#/proto/gen/peltra/campaign_reading_pb';
import { readTime } from '#/widgets/format/dateTime';
import { isPayable, readFen } from '#/widgets/format/price';
import { getCampaign, listCampaignDetails } from '../../shared/campaignQueries';
import {
  type CampaignDraft,
  type CampaignEditorMode,
  type CampaignEditorState,
  type CampaignGroupDraft,
  type CampaignLocation,
  newCampaignGroup,
  type PublishedCampaign,
} from './campaignDraft';
import { findRefundChoice, readRefundTerms } from './refundPolicies';

/**
 * Both requests run at once, and the failure of either rejects the whole. Empty details are no
 * error: the editor then gets one new group.
 */
export async function loadCampaignSource(postId: string): Promise<CampaignSource> {
  const [{ campaign, post }, { details }] = await Promise.all([
    getCampaign({ postId }),
    listCampaignDetails({ postId }),
  ]);
  if (!campaign || !post) throw new AppException('没有找到这个活动');
  return { campaign, post, details };
}

export interface CampaignSource {
  campaign: Campaign;
  post: Post;
  details: readonly ListCampaignDetailsResponse_Detail[];
}

/** Converts a campaign for the editor. In `create` mode it becomes a copy without its times. */
export function readCampaign(
  { campaign, post, details }: CampaignSource,
  mode: CampaignEditorMode,
  now: Date,
): PublishedCampaign & Pick<CampaignEditorState, 'clubId'> {
  const groups = listUsableGroups(details).map((detail) => readGroup(detail, mode, now));
  return {
    clubId: post.clubId,
    draft: { ...readDraft(campaign, post, mode), ...findCommonRefund(groups) },
    groups: groups.length > 0 ? groups : [newCampaignGroup('第一组')],
    loadedMedia: post.images.map((info) => ({
      item: mediaItemFromObjectInfo(info),
      objectId: info.id,
    })),
  };
}

type Group = ListCampaignDetailsResponse_Detail & { campaignInfo: Campaign };

/** The ongoing groups, or the ended ones if the campaign is over. */
function listUsableGroups(details: CampaignSource['details']): Group[] {
  // A detail without `campaignInfo` has no status to match, so the filter drops it and the type
  // guard holds.
  const listThose = (status: CampaignStatus) =>
    details.filter((detail): detail is Group => detail.campaignInfo?.status === status);
  const ongoing = listThose(CampaignStatus.ONGOING);
  // One ongoing group is enough to leave out the ended ones.
  return ongoing.length > 0 ? ongoing : listThose(CampaignStatus.ENDED);
}

function readDraft(campaign: Campaign, post: Post, mode: CampaignEditorMode): CampaignDraft {
  // Without tags, `tagId` is undefined and the further tags are an empty list.
  const [tagId, ...furtherTagIds] = post.tagIds;
  const isEdit = mode === 'edit';
  return {
    postId: isEdit ? post.id : '',
    title: campaign.title,
    content: post.content,
    tagId,
    furtherTagIds,
    location: readLocation(post),
    start: isEdit ? readTime(campaign.startTime) : undefined,
    end: isEdit ? readTime(campaign.endTime) : undefined,
    visibility: campaign.visibility,
    questionnaireId: post.questionnaireId || undefined,
    requireQuestionnaire: post.requireQuestionnaire,
  };
}

function readLocation({ poi }: Post): CampaignLocation | undefined {
  // Without coordinates the name and address are dropped too.
  if (!poi?.locationGcj02) return undefined;
  const { name, address, locationGcj02 } = poi;
  const { latitude, longitude } = locationGcj02;
  return { name, address, latitude, longitude };
}

function readGroup(
  { campaignInfo: group, groupName }: Group,
  mode: CampaignEditorMode,
  now: Date,
): CampaignGroupDraft {
  const isEdit = mode === 'edit';
  const price = readFen(group.price);
  const startJoinTime = readTime(group.startJoinTime);
  // A copy keeps only an opening time in the future.
  const opensLater = startJoinTime && startJoinTime > now;
  // In an edit, a missing sign-up deadline falls back to the group's start. `onePerPerson` is on
  // for any limit: a `ticketCountLimit` of 3 gives true and 3, while 0 gives false and a
  // `ticketLimit` of 1.
  return {
    id: isEdit ? group.id : generateUuid(),
    isNew: !isEdit,
    name: groupName,
    joinDeadline: isEdit ? readTime(group.joinDeadline ?? group.startTime) : undefined,
    insurancePlanCode: isEdit ? group.insurancePlanCode : InsurancePlanCode.UNSPECIFIED,
    headcount: group.personNumberOfTeam,
    price: isPayable(price) ? price : undefined,
    allowOverbook: group.allowOverbook,
    onePerPerson: group.ticketCountLimit >= 1,
    startJoinTime: isEdit || opensLater ? startJoinTime : undefined,
    joinLimit: group.joinLimit,
    memberGroupIds: group.clubMemberGroups.map(({ groupId }) => groupId),
    requireInsurance: group.requireInsurance,
    refundTerms: readRefundTerms(group),
    ticketLimit: Math.max(group.ticketCountLimit, 1),
    forbidTransfer: group.forbidTransfer,
  };
}

/** The rule that all groups share. Undefined if they differ, or if the editor doesn't offer it: each keeps its own. */
function findCommonRefund([first, ...others]: readonly CampaignGroupDraft[]) {
  // If all groups have a lead of 24 hours, a single tier of 50% from 24 hours gives
  // `oneDayBeforeStart`, and no tiers give the 24-hour preset. Without groups the result is
  // undefined, and spreading it adds nothing to the draft.
  const terms = first?.refundTerms;
  const isCommon = others.every(({ refundTerms }) => areValuesEqual(refundTerms, terms));
  return terms && isCommon ? findRefundChoice(terms) : undefined;
}

/** Groups that were deleted here, but that people have joined meanwhile. The backend would refuse the whole edit. */
export function findJoinedGroups(
  { published, groups: own }: Pick<CampaignEditorState, 'published' | 'groups'>,
  present: PublishedCampaign,
  { details }: CampaignSource,
): CampaignGroupDraft[] {
  // The default covers a state without `published`, in which no group counts as deleted.
  const has = (groups: readonly CampaignGroupDraft[] = [], id: string) =>
    groups.some((group) => group.id === id);
  const isJoined = (id: string) =>
    details.some((detail) => detail.campaignInfo?.id === id && detail.participateCount > 0);
  // If A, B and C were published, the organiser kept only A, and B alone has participants, the
  // result is B as `present` has it.
  return present.groups.filter(
    ({ id }) => has(published?.groups, id) && !has(own, id) && isJoined(id),
  );
}
