/*
 * Decides who may change a club, its people, groups and photos, and writes those changes.
 * Functions that take an `Actor` check the role through `roleOf` before they write, while `join`,
 * `quit` and `acceptInvitation` act for the person themselves. A membership is one record per club
 * and person that moves between states: `admit` handles entry, and `leave` handles exit and also
 * drops the role and the groups. Roles live in separate staff records, so a change to one side
 * must keep the other in step. Refusals are thrown as `ApiError` before anything is written.
 */
import { randomBytes } from 'node:crypto';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import {
  type Club,
  type ClubInvitation,
  type ClubMember,
  type ClubMemberGroup,
  type ClubPhoto,
  type ClubWorld,
  newMember,
} from '../world/clubs.ts';

/* Rules for clubs and their people. An `Actor` may only do what their role in the club allows. */

const { BOSS, MANAGER, COACH } = ClubStuffRole;
const { APPLYING, JOINED, REJECTED, QUIT, KICKED } = ClubMemberState;

/**
 * These limits apply to the trimmed text, see `checkLength`.
 */
const maxReasonLength = 40;
const maxRemarkLength = 20;
const maxNameLength = 50;

/**
 * Callers get a read-only type, so the type checker points them to the functions here for changes.
 * The cast in `writable` does nothing at run time.
 */
export type ClubDb = ReadonlyDatabase<ClubWorld>;

/** Write access, for the rules in this file only. */
const writable = (db: ClubDb) => db as Database<ClubWorld>;

/** A person who acts for a club. */
export interface Actor {
  clubId: string;
  actorId: string;
}

/**
 * `presetClub` writes no staff record, so the person in `presetFor` counts as the boss. For
 * everyone else the staff record decides. Without one the result is undefined, which `isManaging`
 * treats as no rights.
 */
export const roleOf = (
  { clubs, clubStaff }: ClubDb,
  clubId: string,
  personId: string,
): ClubStuffRole | undefined =>
  clubs.get(clubId)?.presetFor === personId ? BOSS : clubStaff.get(`${clubId}-${personId}`)?.role;

/** Coaches and partners are shown by a club, but don't run it. */
export const isManaging = (role: ClubStuffRole | undefined) => role === BOSS || role === MANAGER;

/**
 * Looks at staff records alone, so a club that is only preset for the person doesn't count.
 */
export const runsAnyClub = ({ clubStaff }: ClubDb, personId: string): boolean =>
  clubStaff.find((staff) => staff.personId === personId && isManaging(staff.role)) !== undefined;

export function checkManages(db: ClubDb, { clubId, actorId }: Actor): void {
  if (isManaging(roleOf(db, clubId, actorId))) return;
  throw new ApiError(403, 'NOT_CLUB_STAFF', '只有俱乐部的主理人和管理员可以这样做');
}

export function checkIsBoss(db: ClubDb, { clubId, actorId }: Actor): void {
  if (roleOf(db, clubId, actorId) === BOSS) return;
  throw new ApiError(403, 'NOT_CLUB_BOSS', '只有俱乐部的主理人可以这样做');
}

/**
 * The key holds both ids, so there is one record per club and person, whatever its state. A result
 * doesn't mean that the person belongs to the club: check for `JOINED`.
 */
export const findMember = (
  { clubMembers }: Pick<ClubDb, 'clubMembers'>,
  clubId: string,
  personId: string,
) => clubMembers.get(`m-${clubId}-${personId}`);

/**
 * The key must match the id that `blockPerson` writes and `unblockPerson` removes.
 */
export const isBlocked = (
  { clubBlocks }: Pick<ClubDb, 'clubBlocks'>,
  clubId: string,
  personId: string,
) => clubBlocks.get(`${clubId}-${personId}`) !== undefined;

/** Prepares a club that exists for nobody else until `foundClub`. */
export function presetClub(db: ClubDb, club: Club, personId: string): void {
  checkName(club.name, '俱乐部名称');
  writable(db).clubs.put({ ...club, presetFor: personId });
}

/** The club exists at once, and its founder is the boss. */
export function foundClub(db: ClubDb, club: Club, bossId: string, now: number): Club {
  checkName(club.name, '俱乐部名称');
  writable(db).clubs.put({ ...club, presetFor: '' });
  // `presetFor` was just cleared, so without a staff record `roleOf` would no longer see the
  // founder as the boss.
  appoint(db, club.id, bossId, BOSS);
  admit(db, newMember(club.id, bossId), now);
  return club;
}

export function updateClub(
  db: ClubDb,
  actor: Actor,
  changes: Partial<
    Pick<
      Club,
      | 'name'
      | 'sign'
      | 'logo'
      | 'background'
      | 'cityCode'
      | 'cellphone'
      | 'weixinId'
      | 'joinNeedsApproval'
    >
  >,
): void {
  checkManages(db, actor);
  // Fields missing from `changes` keep their stored values. The name is checked after the merge,
  // so an update without a name is checked with the old one.
  const club = { ...findClub(db, actor.clubId), ...changes };
  checkName(club.name, '俱乐部名称');
  writable(db).clubs.put(club);
}

/** Call only after a payment. */
export function extendEdition(db: ClubDb, clubId: string, duration: number, now: number) {
  const club = findClub(db, clubId);
  // Remaining time is kept, and a lapsed edition starts from now. With now = 1000 and a duration
  // of 300, an end at 1500 moves to 1800, while an end at 400 becomes 1300.
  const professionalUntil = Math.max(club.professionalUntil, now) + duration;
  writable(db).clubs.put({ ...club, professionalUntil, isProfessionalGift: false });
}

/** Joins at once, or applies if the club wants to approve new members. */
export function join(
  db: ClubDb,
  { clubId, personId, reason }: Record<'clubId' | 'personId' | 'reason', string>,
  now: number,
): ClubMember {
  const { joinNeedsApproval } = findClub(db, clubId);
  // Someone who was in the club before continues with their old record, so their number and remark
  // survive.
  const member = findMember(db, clubId, personId) ?? newMember(clubId, personId);
  if (isBlocked(db, clubId, personId)) {
    throw new ApiError(403, 'BLOCKED_BY_CLUB', '这个俱乐部暂时不接受你的加入');
  }
  if (member.state === JOINED) throw refuse('ALREADY_JOINED', '你已经是俱乐部的成员了');
  if (member.state === APPLYING) throw refuse('ALREADY_APPLIED', '俱乐部正在审核中~');
  checkLength(reason, maxReasonLength, '理由');
  // There is no application on this path, so `appliedAt` is reset. The given reason is checked,
  // but not stored.
  if (!joinNeedsApproval) return admit(db, { ...member, appliedAt: 0 }, now);
  return writable(db).clubMembers.put({
    ...member,
    state: APPLYING,
    reason: reason.trim(),
    rejectReason: '',
    appliedAt: now,
    isAnswerUnread: false,
    changedAt: now,
  });
}

export function quit(db: ClubDb, clubId: string, personId: string, now: number): void {
  const member = findMember(db, clubId, personId);
  // Also covers a person without a record. A pending application isn't a membership and can't be
  // ended here.
  if (member?.state !== JOINED) throw refuse('NOT_A_MEMBER', '你不是这个俱乐部的成员');
  // `leave` would delete the staff record, and the club would have no boss.
  if (roleOf(db, clubId, personId) === BOSS) {
    throw refuse('BOSS_STAYS', '你是这个俱乐部的主理人，不能退出');
  }
  leave(db, member, QUIT, now);
}

export function answerApplication(
  db: ClubDb,
  actor: Actor,
  { memberId, isAgreed, reason }: { memberId: string; isAgreed: boolean; reason: string },
  now: number,
): ClubMember {
  const member = findMemberOf(db, actor, memberId);
  // When two managers answer the same application, the second gets an error instead of overwriting
  // the first answer.
  if (member.state !== APPLYING) throw refuse('APPLICATION_ANSWERED', '这条申请已经处理过了');
  // The answer counts as unread until `readAnswers` clears the flag. `admit` leaves the flag as it
  // is.
  if (isAgreed) return admit(db, { ...member, isAnswerUnread: true }, now);
  checkLength(reason, maxReasonLength, '理由');
  return writable(db).clubMembers.put({
    ...member,
    state: REJECTED,
    rejectReason: reason.trim(),
    isAnswerUnread: true,
    changedAt: now,
  });
}

/** Marks the answers to a person's applications as read. */
export function readAnswers(db: ClubDb, personId: string): void {
  const { clubMembers } = writable(db);
  for (const member of clubMembers.filter((one) => one.personId === personId)) {
    if (member.isAnswerUnread) clubMembers.put({ ...member, isAnswerUnread: false });
  }
}

/** The person may join again, unless the club blocks them. */
export function removeMember(db: ClubDb, actor: Actor, personId: string, now: number): void {
  checkMayRemove(db, actor, personId);
  const member = findMember(db, actor.clubId, personId);
  if (member?.state !== JOINED) throw notFound('MEMBER_NOT_FOUND', 'TA已经不在俱乐部里了');
  leave(db, member, KICKED, now);
}

export function remark(db: ClubDb, actor: Actor, memberId: string, text: string): void {
  const member = findMemberOf(db, actor, memberId);
  checkLength(text, maxRemarkLength, '备注');
  // An empty text passes the check and clears the remark.
  writable(db).clubMembers.put({ ...member, remark: text.trim() });
}

/** The person stays a member. */
export function removeStaff(
  db: ClubDb,
  actor: Actor,
  { personId, role }: { personId: string; role: ClubStuffRole },
): void {
  checkMayRemove(db, actor, personId);
  // The caller names the role to end. If it has changed in the meantime, for instance from coach
  // to manager, nothing is removed.
  if (roleOf(db, actor.clubId, personId) !== role) {
    throw notFound('STAFF_NOT_FOUND', 'TA已经不在这个岗位上了');
  }
  writable(db).clubStaff.remove(`${actor.clubId}-${personId}`);
}

/** The id of the invitation is the code with which a person takes the role. */
export function invite(db: ClubDb, actor: Actor, role: ClubStuffRole): ClubInvitation {
  // Nobody becomes the boss by invitation. That role comes from `foundClub` or, after a deleted
  // account, from `forgetPerson`.
  if (role !== COACH && role !== MANAGER) throw invalid('BAD_ROLE', '只能邀请管理员或教练');
  checkManages(db, actor);
  if (role === MANAGER) checkIsBoss(db, actor);
  const { clubId, actorId } = actor;
  // Nine random bytes give 12 URL-safe characters. Knowing the code is enough to take the role, so
  // it must be hard to guess.
  const id = randomBytes(9).toString('base64url');
  return writable(db).clubInvitations.put({ id, clubId, role, inviterId: actorId });
}

/** Also makes the person a member if they aren't one. */
export function acceptInvitation(
  db: ClubDb,
  code: string,
  personId: string,
  now: number,
): ClubInvitation {
  const invitation = db.clubInvitations.get(code);
  // An invitation has no end date, but it depends on its inviter: while they don't manage the
  // club, the code is refused.
  if (!invitation || !isManaging(roleOf(db, invitation.clubId, invitation.inviterId))) {
    throw notFound('INVITATION_OVER', '这个邀请已经失效了');
  }
  const { clubId, role } = invitation;
  if (isBlocked(db, clubId, personId)) {
    throw new ApiError(403, 'BLOCKED_BY_CLUB', '这个俱乐部暂时不接受你的加入');
  }
  // `appoint` overwrites the staff record, so without this check a coach invitation would demote a
  // manager or the boss. A coach passes and can become a manager.
  if (isManaging(roleOf(db, clubId, personId))) {
    throw refuse('ALREADY_STAFF', '你已经在管理这个俱乐部了');
  }
  const member = findMember(db, clubId, personId) ?? newMember(clubId, personId);
  // The invitation replaces the approval, so a pending applicant is admitted too.
  if (member.state !== JOINED) admit(db, member, now);
  appoint(db, clubId, personId, role);
  // Each code works once.
  writable(db).clubInvitations.remove(code);
  return invitation;
}

/** Removes the person from the club. They can't join the club or its campaigns any more. */
export function blockPerson(db: ClubDb, actor: Actor, personId: string, now: number): void {
  const { clubId, actorId } = actor;
  // Needed for managers, because `checkMayRemove` lets them remove themselves.
  if (personId === actorId) throw refuse('BLOCKS_ONESELF', '不能把自己加入黑名单');
  checkMayRemove(db, actor, personId);
  // A repeated call keeps the time of the first block.
  if (isBlocked(db, clubId, personId)) return;
  writable(db).clubBlocks.put({ id: `${clubId}-${personId}`, clubId, personId, createdAt: now });
  const member = findMember(db, clubId, personId);
  if (member?.state === JOINED) leave(db, member, KICKED, now);
  // Ends the pending application, since `answerApplication` doesn't look at blocks and could still
  // admit the person.
  if (member?.state === APPLYING) leave(db, member, REJECTED, now);
}

export function unblockPerson(db: ClubDb, actor: Actor, personId: string): void {
  checkManages(db, actor);
  // Lifts the block only. The person has to join again to become a member.
  writable(db).clubBlocks.remove(`${actor.clubId}-${personId}`);
}

export function createGroup(db: ClubDb, actor: Actor, name: string, now: number): ClubMemberGroup {
  checkManages(db, actor);
  const id = randomBytes(9).toString('base64url');
  return writable(db).clubGroups.put({
    id,
    clubId: actor.clubId,
    name: checkName(name, '分组名称'),
    createdAt: now,
  });
}

export function renameGroup(
  db: ClubDb,
  actor: Actor,
  groupId: string,
  name: string,
): ClubMemberGroup {
  const group = findGroup(db, actor, groupId);
  return writable(db).clubGroups.put({ ...group, name: checkName(name, '分组名称') });
}

export function deleteGroup(db: ClubDb, actor: Actor, groupId: string): void {
  const { id } = findGroup(db, actor, groupId);
  // Members hold the ids of their groups. Without this step their records would keep an id that no
  // group has.
  for (const member of listGroupMembers(db, id)) takeOut(db, member, id);
  writable(db).clubGroups.remove(id);
}

export function addToGroup(
  db: ClubDb,
  actor: Actor,
  groupId: string,
  personIds: readonly string[],
): void {
  const { id } = findGroup(db, actor, groupId);
  // All records are read before the first write, so a person who is listed twice still gets the
  // group once.
  const members = personIds.map((personId) => findMember(db, actor.clubId, personId));
  for (const member of members) {
    // A member may have left after they were selected.
    if (member?.state !== JOINED || member.groupIds.includes(id)) continue;
    writable(db).clubMembers.put({ ...member, groupIds: [...member.groupIds, id] });
  }
}

export function removeFromGroup(db: ClubDb, actor: Actor, groupId: string, personId: string): void {
  const { id } = findGroup(db, actor, groupId);
  const member = findMember(db, actor.clubId, personId);
  if (member) takeOut(db, member, id);
}

/**
 * The link is stored on the member alone, so this scans the members of all clubs. `leave` empties
 * `groupIds`, which keeps former members out of the result.
 */
export const listGroupMembers = ({ clubMembers }: ClubDb, groupId: string): ClubMember[] =>
  clubMembers.filter(({ groupIds }) => groupIds.includes(groupId));

/** Finds only groups of the actor's club. */
export function findGroup(db: ClubDb, actor: Actor, groupId: string): ClubMemberGroup {
  checkManages(db, actor);
  const group = db.clubGroups.get(groupId);
  // A missing group and a group of another club give the same error, so the caller can't tell them
  // apart.
  if (group?.clubId !== actor.clubId) throw notFound('GROUP_NOT_FOUND', '没有找到这个分组');
  return group;
}

export function addPhotos(
  db: ClubDb,
  actor: Actor,
  photos: readonly Pick<ClubPhoto, 'id' | 'path' | 'width' | 'height'>[],
  now: number,
): void {
  checkManages(db, actor);
  const { clubId } = actor;
  // Newest first, but photos that are added together keep their order.
  for (const [index, photo] of photos.entries()) {
    // Three photos added at 1000 get the times 1000, 999 and 998.
    writable(db).clubPhotos.put({ ...photo, clubId, addedAt: now - index });
  }
}

export function removePhotos(db: ClubDb, actor: Actor, ids: readonly string[]): void {
  checkManages(db, actor);
  for (const id of ids) {
    // Unknown ids and photos of other clubs are skipped without an error, and the rest are still
    // removed.
    if (db.clubPhotos.get(id)?.clubId === actor.clubId) writable(db).clubPhotos.remove(id);
  }
}

/** The clubs that nobody would run without this person. */
export const listClubsRunAlone = ({ clubStaff }: ClubDb, personId: string): string[] =>
  clubStaff
    .filter((own) => own.personId === personId && isManaging(own.role))
    .map(({ clubId }) => clubId)
    .filter(
      (id) =>
        clubStaff.filter(({ clubId, role }) => clubId === id && isManaging(role)).length === 1,
    );

/** For a deleted account. A manager takes the place of the founder, since only a founder can withdraw the income. */
export function forgetPerson(db: ClubDb, personId: string): void {
  const { clubStaff, clubMembers, clubBlocks } = writable(db);
  // Must run before the deletion below, which removes the boss records that this search needs.
  // `appoint` writes over the heir's manager record. Without a manager, the club is left with no
  // boss.
  for (const { clubId } of clubStaff.filter(
    (one) => one.personId === personId && one.role === BOSS,
  )) {
    const heir = clubStaff.find((one) => one.clubId === clubId && one.role === MANAGER);
    if (heir) appoint(db, clubId, heir.personId, BOSS);
  }
  // Invitations stay, but `acceptInvitation` refuses them once their inviter has no role.
  for (const records of [clubStaff, clubMembers, clubBlocks]) {
    for (const { id } of records.filter((one) => one.personId === personId)) records.remove(id);
  }
}

/** A member who comes back keeps their old number. */
function admit(db: ClubDb, member: ClubMember, now: number): ClubMember {
  const { clubMembers } = writable(db);
  const numbers = clubMembers.filter((one) => one.clubId === member.clubId);
  // People who left still count, because `leave` keeps their records. If 3 is the highest number
  // and its holder has quit, the next newcomer gets 4.
  const last = numbers.reduce((max, { joinNumber }) => Math.max(max, joinNumber), 0);
  return clubMembers.put({
    ...member,
    state: JOINED,
    changedAt: now,
    joinNumber: member.joinNumber || last + 1,
  });
}

function leave(db: ClubDb, member: ClubMember, state: ClubMemberState, now: number): void {
  const { clubMembers, clubStaff } = writable(db);
  clubMembers.put({ ...member, state, groupIds: [], changedAt: now });
  // The role ends with the membership. Otherwise a manager who left could still run the club.
  clubStaff.remove(`${member.clubId}-${member.personId}`);
}

/**
 * There is one staff record per club and person, so a new role replaces the old one. Callers must
 * check the rights first.
 */
function appoint(db: ClubDb, clubId: string, personId: string, role: ClubStuffRole): void {
  writable(db).clubStaff.put({ id: `${clubId}-${personId}`, clubId, personId, role });
}

function takeOut(db: ClubDb, member: ClubMember, groupId: string): void {
  const groupIds = member.groupIds.filter((id) => id !== groupId);
  writable(db).clubMembers.put({ ...member, groupIds });
}

/** Managers can't remove each other, but each of them may leave. */
function checkMayRemove(db: ClubDb, actor: Actor, personId: string): void {
  checkManages(db, actor);
  const role = roleOf(db, actor.clubId, personId);
  // This also applies when the boss names themselves.
  if (role === BOSS) throw new ApiError(403, 'BOSS_STAYS', '主理人不能被移出俱乐部');
  // Coaches and people without a role get past this line, so any manager may remove them.
  if (role === MANAGER && personId !== actor.actorId) checkIsBoss(db, actor);
}

function findClub({ clubs }: ClubDb, id: string): Club {
  const club = clubs.get(id);
  if (!club) throw notFound('CLUB_NOT_FOUND', '没有找到这个俱乐部');
  return club;
}

/**
 * Checks the actor's role too, so callers don't have to. A member of another club gives the same
 * error as an unknown id.
 */
function findMemberOf(db: ClubDb, actor: Actor, memberId: string): ClubMember {
  checkManages(db, actor);
  const member = db.clubMembers.get(memberId);
  if (member?.clubId !== actor.clubId) throw notFound('MEMBER_NOT_FOUND', '没有找到这位成员');
  return member;
}

function checkName(name: string, what: string): string {
  // Blank names are refused here, since `checkLength` has no lower limit.
  if (!name.trim()) throw invalid('NAME_MISSING', `请填写${what}`);
  checkLength(name, maxNameLength, what);
  return name.trim();
}

function checkLength(text: string, max: number, what: string): void {
  // Spreading splits the text by code points, so a simple emoji counts as one character, although
  // `length` says 2. Twenty of them fit into a remark.
  if ([...text.trim()].length > max) throw invalid('TEXT_TOO_LONG', `${what}最多 ${max} 个字`);
}

/**
 * 400 is for bad input, 409 for requests that the current state rules out, and 404 for missing
 * records. Missing rights throw 403 directly.
 */
const invalid = (code: string, message: string) => new ApiError(400, code, message);
const refuse = (code: string, message: string) => new ApiError(409, code, message);
const notFound = (code: string, message: string) => new ApiError(404, code, message);
