/*
 * Publishes posts with their groups, changes them and calls them off. Each of these starts by
 * checking that the actor manages the club, and writes only after its checks have passed, so a
 * refusal leaves posts and groups as they were. The limits come from the club's edition at the
 * time of the call. Bad input throws 400, a clash with the present state or a size limit 409, and
 * a setting outside the edition 403.
 */
import { randomBytes } from 'node:crypto';
import { CampaignJoinLimit, InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { ApiError } from '../call.ts';
import type { Database } from '../records.ts';
import { tagIdOf } from '../world/activities.ts';
import type { Campaign, CampaignWorld, Post, RefundTier } from '../world/campaigns.ts';
import { postLimits } from '../world/subscriptions.ts';
import { days, hours } from '../world/time.ts';
import { type CampaignDb, findTickets, hasBegun } from './campaigns.ts';
import { type Actor, type ClubDb, checkManages, foundClub } from './clubs.ts';
import { moveStart, promoteWaiting, refundAllTickets } from './orders.ts';

/*
 * Rules for publishing and changing campaigns. The edition of a club decides which settings it may use. Participants
 * keep their places and the refund that they were promised.
 */

type PublishingDb = CampaignDb & ClubDb;

/** Write access, for the rules in this file only. */
const writable = (db: PublishingDb) => db as PublishingDb & Database<CampaignWorld>;

/** The part of a post that the organiser writes. */
export type PostText = Pick<
  Post,
  | 'title'
  | 'content'
  | 'pictures'
  | 'tagIds'
  | 'cityCode'
  | 'place'
  | 'startsAt'
  | 'endsAt'
  | 'visibility'
>;
/**
 * The three left-out fields are set by the rules here, not by the organiser.
 */
export type GroupText = Omit<Campaign, 'id' | 'postId' | 'isRemoved'>;

export interface NewPost
  extends PostText,
    Pick<Post, 'questionnaireId' | 'isQuestionnaireRequired'> {
  groups: GroupText[];
}

/**
 * An update holds the whole group, not just the fields that differ. The questionnaire has no place
 * here, so it stays as it was published.
 */
export interface PostChanges {
  text: PostText;
  newGroups: GroupText[];
  updates: { id: string; group: GroupText }[];
  deletedIds: string[];
}

export function publish(db: PublishingDb, actor: Actor, wanted: NewPost, now: number): Post {
  checkManages(db, actor);
  const { groups, ...text } = wanted;
  const limits = findLimits(db, actor.clubId, now);
  // The questionnaire belongs to the post and not to a group, so `listSettings` doesn't report it
  // and it needs its own check.
  if (wanted.questionnaireId) checkSettings(['setQuestionnaire'], limits);
  checkText(text, now);
  checkGroupCount(groups.length, limits);
  for (const group of groups) {
    checkGroup(group, text);
    checkHeadcount(group, limits);
    checkSettings(listSettings(group, text), limits);
  }
  const club = db.clubs.get(actor.clubId);
  // Comes after the checks, so that a refused post doesn't found a club.
  if (club?.presetFor) foundClub(db, club, actor.actorId, now);
  const post = writable(db).posts.put({
    ...text,
    id: `p-${randomBytes(8).toString('hex')}`,
    clubId: actor.clubId,
    createdAt: now,
    skinId: '',
    curatedIndex: 0,
    isCalledOff: false,
  });
  // The ids of groups build on the id of the post, so the post comes first.
  for (const group of groups) addGroup(db, post, group);
  return post;
}

export function change(
  db: PublishingDb,
  actor: Actor,
  post: Post,
  { text, newGroups, updates, deletedIds }: PostChanges,
  now: number,
): void {
  checkManages(db, actor);
  if (hasBegun(post, now)) throw refuse('CAMPAIGN_BEGUN', '活动已经开始或取消，不能修改');
  checkText(text, now);
  const groups = db.campaigns.filter((one) => one.postId === post.id && !one.isRemoved);
  // Searches only the groups of this post that aren't removed, so an id from another post or of a
  // removed group gives 404.
  const find = (id: string) => {
    const group = groups.find((one) => one.id === id);
    if (!group) throw new ApiError(404, 'GROUP_NOT_FOUND', '没有找到这个分组');
    return group;
  };
  const deleted = deletedIds.map(find);
  const changed = updates.map(({ id, group }) => ({ group: find(id), text: group }));
  const limits = findLimits(db, actor.clubId, now);

  // Everything is checked before anything changes.
  const count = groups.length - deleted.length + newGroups.length;
  // A post may have more groups than the present edition allows. With a limit of 2, a post with 4
  // groups can still be edited or lose one, but swapping one for a new one is refused, because 4
  // is checked again. A post without groups is refused in any case.
  if (newGroups.length > 0 || count === 0) checkGroupCount(count, limits);
  for (const group of deleted) checkIsEmpty(db, group);
  // Settings from the time of a professional edition stay.
  const known = new Set(groups.flatMap((group) => listSettings(group, post)));
  // A setting that one group of the post already uses is open to all its groups, new ones
  // included. The old settings are measured against the old start and the wanted ones against the
  // new start.
  for (const group of [...newGroups, ...changed.map((one) => one.text)]) {
    checkGroup(group, text);
    checkSettings(
      listSettings(group, text).filter((setting) => !known.has(setting)),
      limits,
    );
  }
  for (const group of newGroups) checkHeadcount(group, limits);
  for (const { group, text: wanted } of changed) {
    // Only a rise is checked. With a limit of 100, a group of 200 places can go down to 150, but
    // not back up to 200 afterwards.
    if (wanted.places > group.places) checkHeadcount(wanted, limits);
    checkPromises(db, post, group, text, wanted);
  }

  // The old post is spread first, so the fields that organisers can't write, such as `id` and
  // `createdAt`, stay.
  writable(db).posts.put({ ...post, ...text });
  if (text.startsAt !== post.startsAt) {
    // `moveStart` isn't given the new start, so the post that holds it is stored before this call.
    for (const group of groups) moveStart(db, group, now);
  }
  for (const group of deleted) {
    // The record stays, with no places left, and the filter above skips it in later changes.
    writable(db).campaigns.put({ ...group, isRemoved: true, places: 0, waitingPlaces: 0 });
  }
  for (const group of newGroups) addGroup(db, post, group);
  for (const { group, text: wanted } of changed) {
    writable(db).campaigns.put({ ...group, ...wanted });
    // Follows the write, because the new number of places can leave room for people who wait.
    promoteWaiting(db, group.id, now);
  }
}

/** Calls off all groups of the post, with full refunds. */
export function callOff(db: PublishingDb, actor: Actor, post: Post, now: number): void {
  checkManages(db, actor);
  if (hasBegun(post, now)) throw refuse('CAMPAIGN_BEGUN', '活动已经开始，不能取消');
  // Marks the post before the refunds. The post and its groups aren't deleted.
  writable(db).posts.put({ ...post, isCalledOff: true });
  refundAllTickets(db, post.id, now);
}

/**
 * `id` and `postId` come after the spread, so nothing in the group can replace them.
 */
function addGroup(db: PublishingDb, { id: postId }: Post, group: GroupText): void {
  const id = `${postId}-${randomBytes(4).toString('hex')}`;
  writable(db).campaigns.put({ ...group, id, postId });
}

const maxTitleLength = 100;
const maxGroupNameLength = 20;
const maxContentLength = 5000;

/**
 * Also applies to changes, so a post can't be moved to a start in the past. Both times must
 * differ: an end equal to the start is refused.
 */
function checkText({ title, content, pictures, tagIds, startsAt, endsAt }: PostText, now: number) {
  if (!title.trim()) throw invalid('请填写活动标题');
  if (title.length > maxTitleLength) throw invalid(`活动标题最多${maxTitleLength}个字`);
  if (!content.trim() || content.length > maxContentLength) throw invalid('请检查活动内容');
  if (pictures.length === 0) throw invalid('请至少上传一张图片');
  if (tagIds.length === 0) throw invalid('请选择活动标签');
  if (startsAt <= now) throw invalid('活动开始时间已经过了，请重新选择');
  if (endsAt <= startsAt) throw invalid('活动结束时间要晚于开始时间');
}

/**
 * Keeps `opensAt` <= `joinDeadline` <= `startsAt`, and `quitDeadline` <= `startsAt`. Equal times
 * pass. An `opensAt` of 0 passes too, and `listSettings` takes it as not set.
 */
function checkGroup(group: GroupText, text: PostText): void {
  const { groupName, places, price, joinDeadline, opensAt, quitDeadline } = group;
  if (groupName.length > maxGroupNameLength) {
    throw invalid(`分组名称最多${maxGroupNameLength}个字`);
  }
  if (places < 1) throw invalid('人数不能为0');
  if (!Number.isSafeInteger(price) || price < 0) throw invalid('请检查价格');
  // An empty list passes, as the quick template needs.
  if (!group.refundTiers.every(isPossibleTier)) throw invalid('请检查退款政策');
  if (joinDeadline > text.startsAt) throw invalid('报名截止时间不能晚于活动开始时间');
  if (opensAt > joinDeadline) throw invalid('定时报名时间不能晚于报名截止时间');
  if (quitDeadline > text.startsAt) throw invalid('退款截止时间不能晚于活动开始时间');
  if (group.insurancePlan !== InsurancePlanCode.WITH_OUT && !isInsurable(text)) {
    throw invalid('这个活动暂时不能投保');
  }
}

const isPossibleTier = ({ hoursBefore, refundPercent }: RefundTier) =>
  hoursBefore >= 0 && refundPercent >= 0 && refundPercent <= 100;

/** Indoor sports and activities of more than a week can't be insured. */
export const isInsurable = ({
  tagIds,
  startsAt,
  endsAt,
}: Pick<Post, 'tagIds' | 'startsAt' | 'endsAt'>) =>
  !tagIds.includes(tagIdOf('badminton')) && endsAt - startsAt <= days(7);

type Limits = (typeof postLimits)['basic'];

/**
 * An unknown club, or one without an end date, counts as basic. The professional edition is over
 * at the very millisecond of `professionalUntil`.
 */
function findLimits({ clubs }: PublishingDb, clubId: string, now: number): Limits {
  const isProfessional = (clubs.get(clubId)?.professionalUntil ?? 0) > now;
  return isProfessional ? postLimits.professional : postLimits.basic;
}

function checkGroupCount(count: number, { groupLimit }: Limits): void {
  if (count === 0) throw invalid('请至少创建一个分组');
  if (count > groupLimit) throw refuse('GROUP_LIMIT', `发布活动最多支持${groupLimit}个分组`);
}

function checkHeadcount({ places }: GroupText, { participantsLimit }: Limits): void {
  if (places <= participantsLimit) return;
  throw refuse('PARTICIPANTS_LIMIT', `发布活动最多支持${participantsLimit}人`);
}

/**
 * What remains are the on-off settings. A new key in the limits becomes a `Setting` by itself, and
 * the compiler then asks for its name in `settingNames`.
 */
type Setting = Exclude<keyof Limits, 'canCreate' | 'participantsLimit' | 'groupLimit'>;

const settingNames: Record<Setting, string> = {
  setJoinDeadLine: '报名截止时间',
  setRefundRule: '退款政策',
  setOverbook: '候补',
  setJoinLimit: '限购',
  setJoinStartTime: '定时报名',
  setJoinMemberRangeLimit: '报名范围',
  setQuestionnaire: '问卷收集',
};

/** Lists the settings that differ from the quick template. */
function listSettings(group: GroupText, { startsAt }: Pick<Post, 'startsAt'>): Setting[] {
  // The quick template lets people quit until 24 hours before the start and has no tiers. For a
  // start on Saturday at 8:00, that is a deadline on Friday at 8:00.
  const hasQuickRefund =
    group.quitDeadline === startsAt - hours(24) && group.refundTiers.length === 0;
  // `setOverbook` works the other way round: it counts as used when there are no waiting places,
  // since the template has some.
  const isUsed: Partial<Record<Setting, boolean>> = {
    setJoinDeadLine: group.joinDeadline !== startsAt,
    setRefundRule: !hasQuickRefund,
    setOverbook: group.waitingPlaces === 0,
    setJoinLimit: group.ticketLimit > 0,
    setJoinStartTime: group.opensAt > 0,
    setJoinMemberRangeLimit: group.joinLimit !== CampaignJoinLimit.ALL,
  };
  return (Object.keys(isUsed) as Setting[]).filter((setting) => isUsed[setting]);
}

/**
 * Names only the first setting that the edition lacks. An empty list passes.
 */
function checkSettings(settings: readonly Setting[], limits: Limits): void {
  const refused = settings.find((setting) => !limits[setting]);
  if (!refused) return;
  const message = `升级专业版后才能设置${settingNames[refused]}`;
  throw new ApiError(403, 'NEEDS_PROFESSIONAL', message);
}

/** Participants keep their place and the refund policy. `moveStart` keeps their deadline. */
function checkPromises(
  db: PublishingDb,
  before: Post,
  group: Campaign,
  after: PostText,
  wanted: GroupText,
): void {
  // With 12 places taken, 12 is still allowed and 11 is refused.
  const taken = findTickets(group, db).taken.length;
  if (wanted.places < taken) throw refuse('PLACES_TAKEN', `已有${taken}人报名，人数不能再少`);
  // Compares the deadline as a distance from the start, so start and deadline can move together:
  // both two days later gives the same terms. A deadline of 0 stays 0, or else every move of the
  // start would look like a new policy. The order of the tiers counts too.
  const termsOf = ({ startsAt }: PostText, { quitDeadline, refundTiers }: GroupText) =>
    JSON.stringify([quitDeadline && startsAt - quitDeadline, refundTiers]);
  if (termsOf(before, group) !== termsOf(after, wanted)) {
    throw refuse('REFUND_FIXED', '活动发布后不能修改退款政策');
  }
}

/**
 * People on the waiting list also keep a group from being deleted.
 */
function checkIsEmpty(db: PublishingDb, group: Campaign): void {
  const { taken, waiting } = findTickets(group, db);
  if (taken.length + waiting.length === 0) return;
  throw refuse('GROUP_IN_USE', `${group.groupName || '这个分组'}已有人报名，不能删除`);
}

const invalid = (message: string) => new ApiError(400, 'BAD_CAMPAIGN', message);
const refuse = (code: string, message: string) => new ApiError(409, code, message);
