/*
 * Tests the club rules against small in-memory collections: who may do what, and what happens to
 * membership, groups and staff roles afterwards. Each test starts with a fresh database of two
 * clubs, one open and one that approves its members. Short helpers wrap the rules with default
 * arguments and read the shared `db` when called. The first block covers refusals by error code,
 * and the later tests follow a person through several steps, so the order of the calls within them
 * matters.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { Collection, type StoredRecord } from '../records.ts';
import {
  type Club,
  type ClubBlock,
  type ClubInvitation,
  type ClubMemberGroup,
  type ClubPhoto,
  newMember,
} from '../world/clubs.ts';
import * as clubs from './clubs.ts';

const { BOSS, MANAGER, COACH } = ClubStuffRole;
const { APPLYING, JOINED, REJECTED, QUIT, KICKED } = ClubMemberState;
/**
 * Months count from zero in `Date.UTC`, so 4 means May. The fixed time keeps the tests independent
 * of the clock.
 */
const now = Date.UTC(2025, 4, 1);

const club: Club = {
  id: 'club',
  name: '山野',
  sign: '',
  themes: [],
  cityCode: '330100',
  logo: '',
  background: '',
  cellphone: '',
  weixinId: '',
  joinNeedsApproval: false,
  foundedAt: now,
  professionalUntil: 0,
  isProfessionalGift: false,
  campaignCount: 0,
  participantCount: 0,
};

/**
 * The callback does nothing, as the tests have nothing to do in it.
 */
const hold = <T extends StoredRecord>(records: T[] = []) => new Collection(records, () => {});

/**
 * `newMember` supplies the id and the other fields. State and number are set directly, without
 * going through `join`.
 */
const memberIn = (clubId: string, personId: string, joinNumber: number) => ({
  ...newMember(clubId, personId),
  state: JOINED,
  joinNumber,
});

const staffOf = (clubId: string, personId: string, role: ClubStuffRole) => ({
  id: `${clubId}-${personId}`,
  clubId,
  personId,
  role,
});

/**
 * Staff are members too, and join numbers follow the order of the keys: boss 1, manager 2, deputy
 * 3, coach 4, then ann 5. The tests below rely on these numbers. In `strict`, ann has only
 * applied, and boss is the only one on the staff.
 */
function openDb() {
  const staff = { boss: BOSS, manager: MANAGER, deputy: MANAGER, coach: COACH };
  const block = { clubId: 'club', personId: 'troll', createdAt: 0 };
  return {
    clubs: hold([club, { ...club, id: 'strict', joinNeedsApproval: true }]),
    clubStaff: hold([
      ...Object.entries(staff).map(([person, role]) => staffOf('club', person, role)),
      staffOf('strict', 'boss', BOSS),
    ]),
    clubMembers: hold([
      ...[...Object.keys(staff), 'ann'].map((person, index) => memberIn('club', person, index + 1)),
      { ...newMember('strict', 'ann'), state: APPLYING, appliedAt: now, reason: '想爬山' },
    ]),
    clubGroups: hold<ClubMemberGroup>([
      { id: 'old', clubId: 'club', name: '老队员', createdAt: 0 },
      { id: 'foreign', clubId: 'strict', name: '别人的', createdAt: 0 },
    ]),
    clubBlocks: hold<ClubBlock>([{ id: 'club-troll', ...block }]),
    clubPhotos: hold<ClubPhoto>(),
    clubInvitations: hold<ClubInvitation>(),
  };
}

let db: ReturnType<typeof openDb>;
// The rules change the records in place of the old ones, so a shared database would carry one
// test's changes into the next.
beforeEach(() => {
  db = openDb();
});

const as = (actorId: string, clubId = 'club') => ({ actorId, clubId });
const stateOf = (personId: string, clubId = 'club') =>
  clubs.findMember(db, clubId, personId)?.state;
const joinAs = (personId: string, clubId = 'club', reason = '') =>
  clubs.join(db, { clubId, personId, reason }, now);
/**
 * The member id is fixed to ann's application in `strict`. Passing another `clubId` therefore asks
 * one club to answer an application made to another, which must fail.
 */
const answer = (actorId: string, isAgreed: boolean, clubId = 'strict', reason = '') =>
  clubs.answerApplication(
    db,
    as(actorId, clubId),
    { memberId: 'm-strict-ann', isAgreed, reason },
    now,
  );

describe('refuses', () => {
  // The calls are wrapped in functions for two reasons. `db` is only filled before each test, and
  // helpers such as `kick` are constants declared further down, which can't be used yet while this
  // table is built.
  test.each<[string, string, () => unknown]>([
    ['a member who removes others', 'NOT_CLUB_STAFF', () => kick('ann', 'coach')],
    ['a coach who removes members', 'NOT_CLUB_STAFF', () => kick('coach', 'ann')],
    ['a coach who renames the club', 'NOT_CLUB_STAFF', () => rename('coach')],
    ['a coach who makes groups', 'NOT_CLUB_STAFF', () => group('coach')],
    ['a coach who invites', 'NOT_CLUB_STAFF', () => clubs.invite(db, as('coach'), COACH)],
    ['a manager who invites managers', 'NOT_CLUB_BOSS', () => inviteManager('manager')],
    ['a manager who removes a manager', 'NOT_CLUB_BOSS', () => kick('manager', 'deputy')],
    ['a manager who removes the boss', 'BOSS_STAYS', () => kick('manager', 'boss')],
    ['a manager who blocks the boss', 'BOSS_STAYS', () => block('manager', 'boss')],
    ['a manager who blocks themselves', 'BLOCKS_ONESELF', () => block('manager', 'manager')],
    ['a boss who takes the own role', 'BOSS_STAYS', () => dismiss('boss', 'boss', BOSS)],
    ['a boss who quits', 'BOSS_STAYS', () => clubs.quit(db, 'club', 'boss', now)],
    ['an invitation to become the boss', 'BAD_ROLE', () => clubs.invite(db, as('boss'), BOSS)],
    ['a blocked person who joins', 'BLOCKED_BY_CLUB', () => joinAs('troll')],
    ['a member who joins again', 'ALREADY_JOINED', () => joinAs('ann')],
    ['an applicant who applies again', 'ALREADY_APPLIED', () => joinAs('ann', 'strict')],
    ['a reason of 41 characters', 'TEXT_TOO_LONG', () => joinAs('bob', 'strict', '山'.repeat(41))],
    ['a refusal of 41 characters', 'TEXT_TOO_LONG', () => refuseWith('山'.repeat(41))],
    ['an answer for another club', 'MEMBER_NOT_FOUND', () => answer('boss', true, 'club')],
    ['an answer by staff of another club', 'NOT_CLUB_STAFF', () => answer('manager', true)],
    ['the group of another club', 'GROUP_NOT_FOUND', () => addTo('foreign', ['ann'])],
    ['a group without a name', 'NAME_MISSING', () => group('boss', ' ')],
    ['a club without a name', 'NAME_MISSING', () => rename('boss', '')],
  ])('%s', (_, code, act) => {
    // Compares the code alone, so the wording of the messages can change without breaking these
    // cases.
    expect(act).toThrow(expect.objectContaining({ code }));
  });
});

const kick = (actor: string, person: string) => clubs.removeMember(db, as(actor), person, now);
const block = (actor: string, person: string) => clubs.blockPerson(db, as(actor), person, now);
const rename = (actor: string, name = '新名字') => clubs.updateClub(db, as(actor), { name });
const group = (actor: string, name = '新手') => clubs.createGroup(db, as(actor), name, now);
const inviteManager = (actor: string) => clubs.invite(db, as(actor), MANAGER);
const refuseWith = (reason: string) => answer('boss', false, 'strict', reason);
/**
 * Acts as the manager, who is allowed to do this. The refusal for a foreign group is thus about
 * the group, not about the role.
 */
const addTo = (groupId: string, people: string[]) =>
  clubs.addToGroup(db, as('manager'), groupId, people);
const dismiss = (actor: string, personId: string, role: ClubStuffRole) =>
  clubs.removeStaff(db, as(actor), { personId, role });

// The coach is used because they are both a member and on the staff, so one departure shows all
// the effects. The three ways of leaving differ only in the state they leave behind.
test.each<[string, ClubMemberState, () => unknown]>([
  ['quits', QUIT, () => clubs.quit(db, 'club', 'coach', now)],
  ['is removed', KICKED, () => kick('manager', 'coach')],
  ['is blocked', KICKED, () => block('manager', 'coach')],
])('a member who %s also leaves the groups and the staff', (_, state, leave) => {
  // The stranger isn't a member of the club and is left out without an error, as the next check
  // shows.
  addTo('old', ['coach', 'ann', 'stranger']);
  expect(clubs.listGroupMembers(db, 'old').map(({ personId }) => personId)).toEqual([
    'coach',
    'ann',
  ]);
  leave();
  expect(stateOf('coach')).toBe(state);
  expect(clubs.roleOf(db, 'club', 'coach')).toBeUndefined();
  // Ann stays in the group, which shows that only the person who left was taken out.
  expect(clubs.listGroupMembers(db, 'old').map(({ personId }) => personId)).toEqual(['ann']);
});

// Giving up the role keeps the membership, while leaving the club ends both. Managers may do this
// to themselves, although the table above shows that removing another manager takes the boss.
test('a manager gives up the role, or leaves the club with it', () => {
  dismiss('deputy', 'deputy', MANAGER);
  expect([stateOf('deputy'), clubs.roleOf(db, 'club', 'deputy')]).toEqual([JOINED, undefined]);
  kick('manager', 'manager');
  expect([stateOf('manager'), clubs.roleOf(db, 'club', 'manager')]).toEqual([KICKED, undefined]);
});

test('a removed member can return with the old number, but not during a block', () => {
  kick('boss', 'ann');
  // Numbers are not reused: 1 to 5 were given out, so bob gets 6 although ann has left. Ann then
  // gets her 5 back instead of a 7.
  expect(joinAs('bob').joinNumber).toBe(6);
  expect(joinAs('ann').joinNumber).toBe(5);
  block('boss', 'ann');
  // A string given to `toThrow` only has to occur somewhere in the message.
  expect(() => joinAs('ann')).toThrow('暂时不接受');
  clubs.unblockPerson(db, as('manager'), 'ann');
  expect(joinAs('ann').state).toBe(JOINED);
});

test('an application is answered once, read once, and may come again after a refusal', () => {
  expect(answer('boss', false)).toMatchObject({ state: REJECTED, isAnswerUnread: true });
  // The refusal has settled the application, so even the opposite answer is turned down until ann
  // applies again.
  expect(() => answer('boss', true)).toThrow('已经处理过了');
  clubs.readAnswers(db, 'ann');
  expect(clubs.findMember(db, 'strict', 'ann')?.isAnswerUnread).toBe(false);
  // An applicant has number 0. The real number comes with the approval, and ann gets 1 as the
  // first to join `strict`.
  expect(joinAs('ann', 'strict', '再试一次')).toMatchObject({ state: APPLYING, joinNumber: 0 });
  expect(answer('boss', true)).toMatchObject({ state: JOINED, joinNumber: 1 });
});

test('an invitation makes one person staff, as long as the inviter runs the club', () => {
  const accept = (code: string, person: string) =>
    clubs.acceptInvitation(db, code, person, now).role;
  const code = inviteManager('boss').id;
  // The failed attempts by troll and manager don't use up the invitation, so bob can still accept
  // the same code afterwards.
  expect(() => accept(code, 'troll')).toThrow('暂时不接受');
  expect(() => accept(code, 'manager')).toThrow('已经在管理');
  expect(accept(code, 'bob')).toBe(MANAGER);
  // Bob wasn't a member before, so accepting has made him a member and a manager in one step.
  expect([stateOf('bob'), clubs.roleOf(db, 'club', 'bob')]).toEqual([JOINED, MANAGER]);
  expect(() => accept(code, 'ann')).toThrow('已经失效');

  // A manager may invite coaches, so this invitation is valid at first. It expires because deputy
  // loses the role, even though deputy is still a member.
  const late = clubs.invite(db, as('deputy'), COACH).id;
  dismiss('boss', 'deputy', MANAGER);
  expect(stateOf('deputy')).toBe(JOINED);
  expect(() => accept(late, 'ann')).toThrow('已经失效');
});

// The club has two managers, and just one of them moves up. The other keeps the old role, so there
// is still a single founder.
test('a club whose founder deletes the account goes on with a manager as its founder', () => {
  clubs.forgetPerson(db, 'boss');
  expect(clubs.roleOf(db, 'club', 'boss')).toBeUndefined();
  expect(clubs.roleOf(db, 'club', 'manager')).toBe(BOSS);
  expect(clubs.roleOf(db, 'club', 'deputy')).toBe(MANAGER);
});
