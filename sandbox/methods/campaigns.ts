/*
 * Turns stored posts and campaigns into the messages of the API and serves the detail, list and
 * "next campaign" requests with them. A post holds what its groups share, such as title, place and
 * times, and a campaign is one group with its own price, places and deadlines. `describePost` and
 * `describeCampaign` build the two halves, and `describeCard` joins them for lists, including
 * those of other method files. The list methods filter posts first, then order them by
 * `positionInTime` and describe only what they return.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  CampaignKind,
  type CampaignSchema,
  CampaignVisibility,
  InsurancePlanCode,
  type PostSchema,
  PostStatus,
  type PostVisibility,
} from '#/proto/gen/peltra/campaign_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import {
  countFreePlaces,
  findTickets,
  hasBegun,
  isListed,
  isOver,
  listPaidTickets,
} from '../rules/campaigns.ts';
import { isManaging, roleOf } from '../rules/clubs.ts';
import type { Campaign, Picture, Post } from '../world/campaigns.ts';
import { toTimestamp } from '../world/time.ts';
import { describeAttendance, listAvatars, listOwnStatuses } from './campaignPeople.ts';
import {
  findCampaign,
  findPost,
  listGroups,
  positionInTime,
  startsWithin,
  statusOf,
} from './campaignState.ts';
import { checkIsStaff, describeClubAccount, describeIndicators, findClub } from './clubs.ts';
import { pageOf, sortByPosition } from './paging.ts';

/** In yuan, without zeros at the end. */
export const describePrice = (fen: number) => ({ value: String(fen / 100) });

export function describePicture({ id, path, width, height }: Picture, call: Call) {
  // The type comes from the upload with the same id. A picture without an upload record, or with
  // one that has no type, counts as a webp image, so it takes the `imageInfo` branch below.
  const { contentType = 'image/webp' } = call.database.uploads.get(id) ?? {};
  const size = { widthPx: width, heightPx: height };
  const choice = contentType.startsWith('video/')
    ? // The sandbox can't read videos: any picture serves as the preview.
      {
        case: 'videoInfo' as const,
        value: { ...size, thumbnail: call.link('/pictures/landscape/hiking-day.webp') },
      }
    : { case: 'imageInfo' as const, value: { ...size, thumbnailUrl: call.link(path) } };
  return { id, contentType, url: call.link(path), choice };
}

/**
 * Posts keep no time of change here, so `updateTime` repeats the creation time. A post without a
 * visibility is shown as open to all users. The ids of the place and the partner party are derived
 * from the post's own id, so they stay the same between calls.
 */
export function describePost(post: Post, call: Call): MessageInitShape<typeof PostSchema> {
  const club = findClub(post.clubId, call);
  const { name, address, latitude, longitude } = post.place;
  return {
    id: post.id,
    createTime: toTimestamp(post.createdAt),
    updateTime: toTimestamp(post.createdAt),
    title: post.title,
    content: post.content,
    images: post.pictures.map((picture) => describePicture(picture, call)),
    author: {
      ...describeClubAccount(club, call),
      icons: describeIndicators(club, call).map(({ url }) => url),
    },
    poi: { id: `poi-${post.id}`, name, address, locationGcj02: { latitude, longitude } },
    status: PostStatus.ACTIVE,
    tagIds: post.tagIds,
    startTime: toTimestamp(post.startsAt),
    endTime: toTimestamp(post.endsAt),
    regionCode: post.cityCode,
    clubId: post.clubId,
    skinId: post.skinId,
    partnerPartyId: post.id,
    questionnaireId: post.questionnaireId,
    requireQuestionnaire: post.isQuestionnaireRequired,
    // Both enums have the same numbers.
    visibility: (post.visibility ?? CampaignVisibility.ALL_USERS) as number as PostVisibility,
  };
}

/**
 * Title, times, status, visibility and club are read from `post`, and price, places, deadlines and
 * insurance from `campaign`. Nothing here compares the two, so the caller must pass the post that
 * `campaign.postId` names. Optional parts such as `startJoinTime` and `refundPolicy` are left
 * undefined when the campaign has none.
 */
export function describeCampaign(
  campaign: Campaign,
  post: Post,
  call: Call,
): MessageInitShape<typeof CampaignSchema> {
  // Only paid tickets count as on board. The prompt gives the number of tickets, but the avatars
  // show each holder once: three tickets of one person read as 3 beside a single picture.
  const onBoard = listPaidTickets(campaign, call.database);
  return {
    id: campaign.id,
    kind: CampaignKind.CREATE_TEAM,
    title: post.title,
    participantAvatarUrls: listAvatars(onBoard, call),
    participationPrompt: onBoard.length > 0 ? `${onBoard.length}人已上车` : '',
    status: statusOf(post),
    price: describePrice(campaign.price),
    finish: hasBegun(post),
    startTime: toTimestamp(post.startsAt),
    endTime: toTimestamp(post.endsAt),
    hasInsurance: campaign.insurancePlan !== InsurancePlanCode.WITH_OUT,
    visibility: post.visibility ?? CampaignVisibility.ALL_USERS,
    personNumberOfTeam: campaign.places,
    quitDeadline: toTimestamp(campaign.quitDeadline),
    joinDeadline: toTimestamp(campaign.joinDeadline),
    clubId: post.clubId,
    insurancePlanCode: campaign.insurancePlan,
    requireInsurance: campaign.isInsuranceRequired,
    startJoinTime: campaign.opensAt ? toTimestamp(campaign.opensAt) : undefined,
    allowOverbook: campaign.waitingPlaces > 0,
    joinLimit: campaign.joinLimit,
    clubMemberGroups: (campaign.memberGroupIds ?? []).map((groupId) => ({
      groupId,
      name: call.database.clubGroups.get(groupId)?.name,
    })),
    ticketCountLimit: campaign.ticketLimit,
    refundPolicy: campaign.refundTiers.length > 0 ? { items: campaign.refundTiers } : undefined,
  };
}

/** The content of a card in a list: the post with its first group. */
export function describeCard(post: Post, call: Call) {
  // Takes the first group that isn't removed, in database order. A post without such a group still
  // gets a card, with `campaign` undefined.
  const [campaign] = listGroups(post, call);
  return {
    post: describePost(post, call),
    campaign: campaign && describeCampaign(campaign, post, call),
  };
}

export const campaignMethods = implement(PeltraService, {
  getCampaign({ postId, campaignId }, call) {
    // A post id wins when both ids are given, and `campaignId` is then ignored. A campaign named
    // by its id is found directly and doesn't pass the `isRemoved` filter of `listGroups`, so a
    // removed group can still be opened this way.
    const named = postId ? undefined : findCampaign(campaignId, call);
    const post = findPost(named?.postId ?? postId, call);
    // Must run before anything is described: a post visible to its creator alone is shown just to
    // staff of its club.
    if (post.visibility === CampaignVisibility.CREATOR) checkIsStaff(post.clubId, call);
    // Without a named campaign, the post's first remaining group stands in. There may be none, so
    // the fields below are guarded by `campaign &&` and the post is returned alone.
    const campaign = named ?? listGroups(post, call)[0];
    // Undefined when the caller holds no ticket. With several, the first one is reported, and a
    // taken place comes before a waiting one.
    const status = campaign && listOwnStatuses(campaign, post, call)[0];
    return {
      post: describePost(post, call),
      campaign: campaign && describeCampaign(campaign, post, call),
      price: campaign && describePrice(campaign.price).value,
      participantInfo: status && {
        participantId: status.participantId,
        hasInsurance: status.insuranceInfo !== undefined,
        isPaid: status.isPaid,
        orderId: status.orderId,
      },
    };
  },

  listCampaignDetails({ choice }, call) {
    // Both cases end in a post id, so asking for one group returns the details of all remaining
    // groups of its post.
    const postId =
      choice.case === 'campaignId' ? findCampaign(choice.value, call).postId : (choice.value ?? '');
    const post = findPost(postId, call);
    return {
      details: listGroups(post, call).map((campaign) => {
        const { free, freeToWait } = countFreePlaces(campaign, call.database);
        // `participateCount` covers all taken tickets, but `participateInfos` is built from the
        // paid ones, so its ticket numbers can add up to less.
        const { taken } = findTickets(campaign, call.database);
        return {
          campaignInfo: describeCampaign(campaign, post, call),
          groupName: campaign.groupName,
          participateCount: taken.length,
          remainCount: free,
          remainOverbookCount: freeToWait,
          participateInfos: describeAttendance(listPaidTickets(campaign, call.database), call),
        };
      }),
    };
  },

  listCampaignsByCreatorId(request, call) {
    const { id, campaignKind, isFinished, keyWord, timeRange, pagination } = request;
    findClub(id, call);
    // Callers who manage the club also see its unlisted posts. For everybody else `isListed`
    // decides.
    const isOwn = isManaging(roleOf(call.database, id, call.person.id));
    // A filter that isn't set lets everything through: `isFinished` must be compared with
    // undefined, because false is a real choice that keeps coming and running posts. A blank
    // keyword is trimmed to nothing and matches every title. The match is case-sensitive.
    const isWanted = (post: Post) =>
      post.clubId === id &&
      (isOwn || isListed(post)) &&
      (isFinished === undefined || isFinished === isOver(post)) &&
      post.title.includes(keyWord.trim()) &&
      startsWithin(timeRange, post);
    // `describeCampaign` labels every campaign `CREATE_TEAM`, so a request for another kind gets
    // an empty page. An unset kind is 0 and means no filter.
    const isKnownKind = !campaignKind || campaignKind === CampaignKind.CREATE_TEAM;
    const posts = isKnownKind ? call.database.posts.filter(isWanted) : [];
    const { page, nextCursor } = pageOf(posts, pagination, positionInTime);
    return {
      items: page.map((post) => ({ ...describeCard(post, call), tagIds: post.tagIds })),
      nextCursor,
    };
  },

  /** The next campaign that people can join. Empty when none is planned. */
  getClubLatestCampaign({ clubId }, call) {
    findClub(clubId, call);
    const coming = call.database.posts.filter(
      (post) => post.clubId === clubId && isListed(post) && !hasBegun(post),
    );
    // None of these posts has begun, so all are in stage 0 and the earliest start comes first.
    // Starts at 300 and 200 give the post at 200.
    const [next] = sortByPosition(coming, positionInTime);
    return next ? describeCard(next, call) : {};
  },
});
