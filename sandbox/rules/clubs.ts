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

/*
 * All that can happen to clubs and their people. Whoever acts for a club is named as its `Actor`,
 * and may only do what their role allows.
 */

const { BOSS, MANAGER, COACH } = ClubStuffRole;
const { APPLYING, JOINED, REJECTED, QUIT, KICKED } = ClubMemberState;

const longestReason = 40;
const longestRemark = 20;
const longestName = 50;

export type ClubBooks = ReadonlyDatabase<ClubWorld>;

/** The only place where the books are opened for writing. */
const write = (books: ClubBooks) => books as Database<ClubWorld>;

/** Somebody who acts for a club. */
export interface Actor {
  clubId: string;
  actorId: string;
}

export const roleOf = (
  { clubStaff }: ClubBooks,
  clubId: string,
  personId: string,
): ClubStuffRole | undefined => clubStaff.get(`${clubId}-${personId}`)?.role;

/** Coaches and partners are shown by a club, but don't run it. */
export const isManaging = (role: ClubStuffRole | undefined) => role === BOSS || role === MANAGER;

export const runsAnyClub = ({ clubStaff }: ClubBooks, personId: string): boolean =>
  clubStaff.find((staff) => staff.personId === personId && isManaging(staff.role)) !== undefined;

export function checkManages(books: ClubBooks, { clubId, actorId }: Actor): void {
  if (isManaging(roleOf(books, clubId, actorId))) return;
  throw new ApiError(403, 'NOT_CLUB_STAFF', '只有俱乐部的主理人和管理员可以这样做');
}

export function checkIsBoss(books: ClubBooks, { clubId, actorId }: Actor): void {
  if (roleOf(books, clubId, actorId) === BOSS) return;
  throw new ApiError(403, 'NOT_CLUB_BOSS', '只有俱乐部的主理人可以这样做');
}

export const findMember = (
  { clubMembers }: Pick<ClubBooks, 'clubMembers'>,
  clubId: string,
  personId: string,
) => clubMembers.get(`m-${clubId}-${personId}`);

export const isBlocked = (
  { clubBlocks }: Pick<ClubBooks, 'clubBlocks'>,
  clubId: string,
  personId: string,
) => clubBlocks.get(`${clubId}-${personId}`) !== undefined;

/** A club exists at once, and whoever founds it runs it. */
export function foundClub(books: ClubBooks, club: Club, bossId: string, now: number): Club {
  checkName(club.name, '俱乐部名称');
  write(books).clubs.put(club);
  appoint(books, club.id, bossId, BOSS);
  admit(books, newMember(club.id, bossId), now);
  return club;
}

export function updateClub(
  books: ClubBooks,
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
  checkManages(books, actor);
  const club = { ...findClub(books, actor.clubId), ...changes };
  checkName(club.name, '俱乐部名称');
  write(books).clubs.put(club);
}

/** Only a payment does this. */
export function extendEdition(books: ClubBooks, clubId: string, duration: number, now: number) {
  const club = findClub(books, clubId);
  const professionalUntil = Math.max(club.professionalUntil, now) + duration;
  write(books).clubs.put({ ...club, professionalUntil, isProfessionalGift: false });
}

/** At once, or as an application where the club wants to look at people first. */
export function join(
  books: ClubBooks,
  { clubId, personId, reason }: Record<'clubId' | 'personId' | 'reason', string>,
  now: number,
): ClubMember {
  const { joinNeedsApproval } = findClub(books, clubId);
  const member = findMember(books, clubId, personId) ?? newMember(clubId, personId);
  if (isBlocked(books, clubId, personId)) {
    throw new ApiError(403, 'BLOCKED_BY_CLUB', '这个俱乐部暂时不接受你的加入');
  }
  if (member.state === JOINED) throw refuse('ALREADY_JOINED', '你已经是俱乐部的成员了');
  if (member.state === APPLYING) throw refuse('ALREADY_APPLIED', '俱乐部正在审核中~');
  checkLength(reason, longestReason, '理由');
  if (!joinNeedsApproval) return admit(books, { ...member, appliedAt: 0 }, now);
  return write(books).clubMembers.put({
    ...member,
    state: APPLYING,
    reason: reason.trim(),
    rejectReason: '',
    appliedAt: now,
    isAnswerUnread: false,
    changedAt: now,
  });
}

export function quit(books: ClubBooks, clubId: string, personId: string, now: number): void {
  const member = findMember(books, clubId, personId);
  if (member?.state !== JOINED) throw refuse('NOT_A_MEMBER', '你不是这个俱乐部的成员');
  if (roleOf(books, clubId, personId) === BOSS) {
    throw refuse('BOSS_STAYS', '你是这个俱乐部的主理人，不能退出');
  }
  leave(books, member, QUIT, now);
}

export function answerApplication(
  books: ClubBooks,
  actor: Actor,
  { memberId, isAgreed, reason }: { memberId: string; isAgreed: boolean; reason: string },
  now: number,
): ClubMember {
  const member = findMemberOf(books, actor, memberId);
  if (member.state !== APPLYING) throw refuse('APPLICATION_ANSWERED', '这条申请已经处理过了');
  if (isAgreed) return admit(books, { ...member, isAnswerUnread: true }, now);
  checkLength(reason, longestReason, '理由');
  return write(books).clubMembers.put({
    ...member,
    state: REJECTED,
    rejectReason: reason.trim(),
    isAnswerUnread: true,
    changedAt: now,
  });
}

/** The applicant has seen what became of their applications. */
export function readAnswers(books: ClubBooks, personId: string): void {
  const { clubMembers } = write(books);
  for (const member of clubMembers.filter((one) => one.personId === personId)) {
    if (member.isAnswerUnread) clubMembers.put({ ...member, isAnswerUnread: false });
  }
}

/** They may come again; only a block keeps them out. */
export function removeMember(books: ClubBooks, actor: Actor, personId: string, now: number): void {
  checkMayRemove(books, actor, personId);
  const member = findMember(books, actor.clubId, personId);
  if (member?.state !== JOINED) throw notFound('MEMBER_NOT_FOUND', 'TA已经不在俱乐部里了');
  leave(books, member, KICKED, now);
}

export function remark(books: ClubBooks, actor: Actor, memberId: string, text: string): void {
  const member = findMemberOf(books, actor, memberId);
  checkLength(text, longestRemark, '备注');
  write(books).clubMembers.put({ ...member, remark: text.trim() });
}

/** Whoever loses a role stays a member. */
export function removeStaff(
  books: ClubBooks,
  actor: Actor,
  { personId, role }: { personId: string; role: ClubStuffRole },
): void {
  checkMayRemove(books, actor, personId);
  if (roleOf(books, actor.clubId, personId) !== role) {
    throw notFound('STAFF_NOT_FOUND', 'TA已经不在这个岗位上了');
  }
  write(books).clubStaff.remove(`${actor.clubId}-${personId}`);
}

/** Answers the code with which somebody takes the role. */
export function invite(books: ClubBooks, actor: Actor, role: ClubStuffRole): ClubInvitation {
  if (role !== COACH && role !== MANAGER) throw invalid('BAD_ROLE', '只能邀请管理员或教练');
  checkManages(books, actor);
  if (role === MANAGER) checkIsBoss(books, actor);
  const { clubId, actorId } = actor;
  const id = randomBytes(9).toString('base64url');
  return write(books).clubInvitations.put({ id, clubId, role, inviterId: actorId });
}

/** Makes somebody a member too who wasn't one. */
export function acceptInvitation(
  books: ClubBooks,
  code: string,
  personId: string,
  now: number,
): ClubInvitation {
  const invitation = books.clubInvitations.get(code);
  if (!invitation || !isManaging(roleOf(books, invitation.clubId, invitation.inviterId))) {
    throw notFound('INVITATION_OVER', '这个邀请已经失效了');
  }
  const { clubId, role } = invitation;
  if (isBlocked(books, clubId, personId)) {
    throw new ApiError(403, 'BLOCKED_BY_CLUB', '这个俱乐部暂时不接受你的加入');
  }
  if (isManaging(roleOf(books, clubId, personId))) {
    throw refuse('ALREADY_STAFF', '你已经在管理这个俱乐部了');
  }
  const member = findMember(books, clubId, personId) ?? newMember(clubId, personId);
  if (member.state !== JOINED) admit(books, member, now);
  appoint(books, clubId, personId, role);
  write(books).clubInvitations.remove(code);
  return invitation;
}

/** Out of the club; nor can they join any more of its campaigns. */
export function blockPerson(books: ClubBooks, actor: Actor, personId: string, now: number): void {
  const { clubId, actorId } = actor;
  if (personId === actorId) throw refuse('BLOCKS_ONESELF', '不能把自己加入黑名单');
  checkMayRemove(books, actor, personId);
  if (isBlocked(books, clubId, personId)) return;
  write(books).clubBlocks.put({ id: `${clubId}-${personId}`, clubId, personId, createdAt: now });
  const member = findMember(books, clubId, personId);
  if (member?.state === JOINED) leave(books, member, KICKED, now);
  if (member?.state === APPLYING) leave(books, member, REJECTED, now);
}

export function unblockPerson(books: ClubBooks, actor: Actor, personId: string): void {
  checkManages(books, actor);
  write(books).clubBlocks.remove(`${actor.clubId}-${personId}`);
}

export function createGroup(
  books: ClubBooks,
  actor: Actor,
  name: string,
  now: number,
): ClubMemberGroup {
  checkManages(books, actor);
  const id = randomBytes(9).toString('base64url');
  return write(books).clubGroups.put({
    id,
    clubId: actor.clubId,
    name: checkName(name, '分组名称'),
    createdAt: now,
  });
}

export function renameGroup(
  books: ClubBooks,
  actor: Actor,
  groupId: string,
  name: string,
): ClubMemberGroup {
  const group = findGroup(books, actor, groupId);
  return write(books).clubGroups.put({ ...group, name: checkName(name, '分组名称') });
}

export function deleteGroup(books: ClubBooks, actor: Actor, groupId: string): void {
  const { id } = findGroup(books, actor, groupId);
  for (const member of listGroupMembers(books, id)) takeOut(books, member, id);
  write(books).clubGroups.remove(id);
}

export function addToGroup(
  books: ClubBooks,
  actor: Actor,
  groupId: string,
  personIds: readonly string[],
): void {
  const { id } = findGroup(books, actor, groupId);
  const members = personIds.map((personId) => findMember(books, actor.clubId, personId));
  for (const member of members) {
    // Somebody may have left while the others were chosen.
    if (member?.state !== JOINED || member.groupIds.includes(id)) continue;
    write(books).clubMembers.put({ ...member, groupIds: [...member.groupIds, id] });
  }
}

export function removeFromGroup(
  books: ClubBooks,
  actor: Actor,
  groupId: string,
  personId: string,
): void {
  const { id } = findGroup(books, actor, groupId);
  const member = findMember(books, actor.clubId, personId);
  if (member) takeOut(books, member, id);
}

export const listGroupMembers = ({ clubMembers }: ClubBooks, groupId: string): ClubMember[] =>
  clubMembers.filter(({ groupIds }) => groupIds.includes(groupId));

/** Only those of the club that somebody acts for. */
export function findGroup(books: ClubBooks, actor: Actor, groupId: string): ClubMemberGroup {
  checkManages(books, actor);
  const group = books.clubGroups.get(groupId);
  if (group?.clubId !== actor.clubId) throw notFound('GROUP_NOT_FOUND', '没有找到这个分组');
  return group;
}

export function addPhotos(
  books: ClubBooks,
  actor: Actor,
  photos: readonly Pick<ClubPhoto, 'id' | 'path' | 'width' | 'height'>[],
  now: number,
): void {
  checkManages(books, actor);
  const { clubId } = actor;
  // The latest stands first, and of those that come together the first one.
  for (const [index, photo] of photos.entries()) {
    write(books).clubPhotos.put({ ...photo, clubId, addedAt: now - index });
  }
}

export function removePhotos(books: ClubBooks, actor: Actor, ids: readonly string[]): void {
  checkManages(books, actor);
  for (const id of ids) {
    if (books.clubPhotos.get(id)?.clubId === actor.clubId) write(books).clubPhotos.remove(id);
  }
}

/** The account of the person has ended. */
export function forgetPerson(books: ClubBooks, personId: string): void {
  const { clubStaff, clubMembers, clubBlocks } = write(books);
  for (const records of [clubStaff, clubMembers, clubBlocks]) {
    for (const { id } of records.filter((one) => one.personId === personId)) records.remove(id);
  }
}

/** Whoever comes back keeps their number. */
function admit(books: ClubBooks, member: ClubMember, now: number): ClubMember {
  const { clubMembers } = write(books);
  const numbers = clubMembers.filter((one) => one.clubId === member.clubId);
  const last = numbers.reduce((most, { joinNumber }) => Math.max(most, joinNumber), 0);
  return clubMembers.put({
    ...member,
    state: JOINED,
    changedAt: now,
    joinNumber: member.joinNumber || last + 1,
  });
}

function leave(books: ClubBooks, member: ClubMember, state: ClubMemberState, now: number): void {
  const { clubMembers, clubStaff } = write(books);
  clubMembers.put({ ...member, state, groupIds: [], changedAt: now });
  clubStaff.remove(`${member.clubId}-${member.personId}`);
}

function appoint(books: ClubBooks, clubId: string, personId: string, role: ClubStuffRole): void {
  write(books).clubStaff.put({ id: `${clubId}-${personId}`, clubId, personId, role });
}

function takeOut(books: ClubBooks, member: ClubMember, groupId: string): void {
  const groupIds = member.groupIds.filter((id) => id !== groupId);
  write(books).clubMembers.put({ ...member, groupIds });
}

/** Managers don't remove each other, but each of them may leave. */
function checkMayRemove(books: ClubBooks, actor: Actor, personId: string): void {
  checkManages(books, actor);
  const role = roleOf(books, actor.clubId, personId);
  if (role === BOSS) throw new ApiError(403, 'BOSS_STAYS', '主理人不能被移出俱乐部');
  if (role === MANAGER && personId !== actor.actorId) checkIsBoss(books, actor);
}

function findClub({ clubs }: ClubBooks, id: string): Club {
  const club = clubs.get(id);
  if (!club) throw notFound('CLUB_NOT_FOUND', '没有找到这个俱乐部');
  return club;
}

function findMemberOf(books: ClubBooks, actor: Actor, memberId: string): ClubMember {
  checkManages(books, actor);
  const member = books.clubMembers.get(memberId);
  if (member?.clubId !== actor.clubId) throw notFound('MEMBER_NOT_FOUND', '没有找到这位成员');
  return member;
}

function checkName(name: string, what: string): string {
  if (!name.trim()) throw invalid('NAME_MISSING', `请填写${what}`);
  checkLength(name, longestName, what);
  return name.trim();
}

function checkLength(text: string, most: number, what: string): void {
  if ([...text.trim()].length > most) throw invalid('TEXT_TOO_LONG', `${what}最多 ${most} 个字`);
}

const invalid = (code: string, message: string) => new ApiError(400, code, message);
const refuse = (code: string, message: string) => new ApiError(409, code, message);
const notFound = (code: string, message: string) => new ApiError(404, code, message);
