/*
 * Lets organisers publish, edit and call off campaigns. A post carries the shared text, pictures
 * and place, and its groups are the campaigns that people join, with their own price and
 * deadlines. Requests are first translated into plain values by readText and readGroup, then
 * handed to the publishing rules together with the acting person. Pictures and the place are
 * checked during that translation, so a bad one stops the request before anything is saved.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { distanceKm } from '#/platform/location/distance';
import type {
  CreateCampaignV2Request_Group,
  UpdatePostRequest_PostUpdate,
} from '#/proto/gen/peltra/campaign_editing_pb';
import { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import type { POI } from '#/proto/gen/peltra/common_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { notifyTitleChange } from '../rules/chat.ts';
import {
  callOff,
  change,
  type GroupText,
  isInsurable,
  type PostText,
  publish,
} from '../rules/publishing.ts';
import type { Picture } from '../world/campaigns.ts';
import { cities } from '../world/cities.ts';
import { findCampaign, findPost, listGroups } from './campaignState.ts';
import { describePicture, describePost } from './campaigns.ts';
import { actorFor, describeClubAccount, findClub } from './clubs.ts';
import { findOwnUpload } from './profiles.ts';

/** The length of the waiting list, where a group has one. */
const waitingPlaces = 10;

/**
 * A missing time becomes 0, so the publishing rules see a number in each case.
 */
const toMs = (time: Parameters<typeof timestampMs>[0] | undefined) =>
  time ? timestampMs(time) : 0;

/** Organisers can reuse pictures from earlier campaigns of the club. */
function findPictures(ids: string[], clubId: string, call: Call): Picture[] {
  // Pictures of the club are searched first, so a colleague's picture can be used again. An id
  // that is neither there nor among the caller's own uploads fails the whole request, and the
  // error asks to try again because the picture may have just been removed. The result keeps the
  // order of the ids.
  const known = call.database.posts
    .filter((post) => post.clubId === clubId)
    .flatMap(({ pictures }) => pictures);
  return ids.map((id) => {
    const picture = known.find((one) => one.id === id);
    if (!picture && call.database.uploads.get(id)?.ownerId !== call.person.id) {
      throw new ApiError(409, 'PICTURE_REMOVED', '有图片刚被别人删掉，请再试一次');
    }
    return picture ?? findOwnUpload(id, call);
  });
}

function readPlace(poi: POI | undefined): Pick<PostText, 'place' | 'cityCode'> {
  if (!poi?.locationGcj02) throw new ApiError(400, 'PLACE_MISSING', '请选择集合地点');
  const { name, address, locationGcj02 } = poi;
  const { latitude, longitude } = locationGcj02;
  // In a city's tuple the fourth and fifth entries are its latitude and longitude. The second,
  // read below, is its code.
  const distanceOf = ([, , , cityLatitude, cityLongitude]: (typeof cities)[number]) =>
    distanceKm(locationGcj02, { latitude: cityLatitude, longitude: cityLongitude });
  // Sorts a copy, because cities is shared by the whole program. The nearest city is taken however
  // far away it is.
  const [nearest] = [...cities].sort((first, second) => distanceOf(first) - distanceOf(second));
  return { place: { name, address, latitude, longitude }, cityCode: nearest?.[1] ?? '' };
}

type WrittenText = Pick<
  UpdatePostRequest_PostUpdate,
  'title' | 'content' | 'tagIds' | 'visibility' | 'startTime' | 'endTime'
>;

const readText = (
  { title, content, tagIds, visibility, startTime, endTime }: WrittenText,
  pictures: Picture[],
  poi: POI | undefined,
): PostText => ({
  title: title.trim(),
  content,
  tagIds,
  visibility,
  startsAt: toMs(startTime),
  endsAt: toMs(endTime),
  pictures,
  ...readPlace(poi),
});

/** In fen. NaN unless the text is in yuan with at most two decimals: not "Infinity" or "1e3". */
const readPrice = (yuan: string) =>
  /^\d{1,7}(\.\d{1,2})?$/.test(yuan) ? Math.round(Number(yuan) * 100) : Number.NaN;

/**
 * A missing price is read as empty text and becomes NaN, not 0, so it can't pass for a free group.
 * "19.99" needs the rounding in readPrice, as the multiplication alone gives slightly less than
 * 1999. An unset insurance code counts as WITH_OUT.
 */
const readGroup = (group: CreateCampaignV2Request_Group): GroupText => ({
  groupName: group.groupName,
  price: readPrice(group.perParticipantPrice?.value ?? ''),
  places: group.maxParticipantCount,
  waitingPlaces: group.allowOverbook ? waitingPlaces : 0,
  opensAt: toMs(group.startJoinTime),
  joinDeadline: toMs(group.joinDeadline),
  quitDeadline: toMs(group.quitDeadline),
  refundTiers: (group.refundPolicy?.items ?? []).map(({ hoursBefore, refundPercent }) => ({
    hoursBefore,
    refundPercent,
  })),
  joinLimit: group.joinLimit,
  memberGroupIds: group.clubMemberGroupIds,
  ticketLimit: group.ticketCountLimit,
  insurancePlan: group.insurancePlanCode || InsurancePlanCode.WITH_OUT,
  isInsuranceRequired: group.requireInsurance,
});

export const organisingMethods = implement(PeltraService, {
  createCampaignV2(request, call) {
    const actor = actorFor(call);
    // The club comes from the actor, and findPictures gets the same one, so pictures are reused
    // within the club that publishes.
    const club = findClub(actor.clubId, call);
    const pictures = findPictures(request.mediaObjectIds, club.id, call);
    const text = readText(request, pictures, request.placeChoice.value);
    const { questionnaireId, requireQuestionnaire: isQuestionnaireRequired } = request;
    const groups = request.groups.map(readGroup);
    const wanted = { ...text, questionnaireId, isQuestionnaireRequired, groups };
    const post = publish(call.database, actor, wanted, Date.now());
    // The reply is built from the stored post and not from the request, so it shows what was
    // actually saved, such as the trimmed title.
    const { title, content, startTime, endTime, poi, tagIds } = describePost(post, call);
    return {
      campaignBaseInfo: {
        postId: post.id,
        campaignId: listGroups(post, call)[0]?.id,
        title,
        content,
        media: post.pictures.map((picture) => describePicture(picture, call)),
        startTime,
        endTime,
        poi,
        club: describeClubAccount(club, call),
        visibility: post.visibility,
        tagIds,
        questionnaireId,
      },
      partnerPartyId: post.id,
    };
  },

  updatePost({ id, postUpdate, newGroups, updates, deletedGroupIds }, call) {
    const post = findPost(id, call);
    if (!postUpdate) throw new ApiError(400, 'NOTHING_TO_CHANGE', '没有要修改的内容');
    const pictures = findPictures(postUpdate.imageObjectIds, post.clubId, call);
    // An update without a group is dropped, since it has nothing to apply. The other groups are
    // read in full, so a field left out of an update gets its default rather than its old value.
    const changes = {
      text: readText(postUpdate, pictures, postUpdate.choice.value),
      newGroups: newGroups.map(readGroup),
      updates: updates.flatMap((update) =>
        update.group ? [{ id: update.id, group: readGroup(update.group) }] : [],
      ),
      deletedIds: deletedGroupIds,
    };
    change(call.database, actorFor(call, post.clubId), post, changes, Date.now());
    // Gets only the post's id, so it has to run after change to find the new title.
    notifyTitleChange(call.database, post.id);
    return { postId: post.id };
  },

  getInsurancePlan({ tagIds, startTime, endTime }) {
    // This isInsurable judges the campaign by its tags and times. The function of the same name in
    // the insurance methods judges a person's age.
    const canApply = isInsurable({ tagIds, startsAt: toMs(startTime), endsAt: toMs(endTime) });
    if (!canApply) return { canApply, reason: '这个活动暂时不能投保' };
    return {
      canApply,
      insurancePlans: [
        {
          insurancePlanCode: InsurancePlanCode.LOW_202304,
          title: '基础保障',
          insuranceAmount: '20万元',
          originalPrice: '5',
          price: '3',
        },
        {
          insurancePlanCode: InsurancePlanCode.HIGH_202304,
          title: '高级保障',
          insuranceAmount: '50万元',
          originalPrice: '12',
          price: '8',
        },
      ],
    };
  },

  closeCampaign({ campaignId }, call) {
    const post = findPost(findCampaign(campaignId, call).postId, call);
    // The campaign id serves to find the post. It is the post that is called off, so the id of one
    // group affects its sibling groups too.
    callOff(call.database, actorFor(call, post.clubId), post, Date.now());
    return {};
  },
});
