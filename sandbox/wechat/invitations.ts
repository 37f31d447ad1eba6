/*
 * Plays the friend who opens a shared mini program card. The card's path picks the route: an
 * invite code goes to `acceptInvitation`, while a club's profile page becomes a request to join
 * that club. Either route works on the world database and ends in a sentence for the sender.
 */
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { ApiError } from '../call.ts';
import { acceptInvitation, join } from '../rules/clubs.ts';
import type { WorldDatabase } from '../world/index.ts';

const { BOSS, COACH } = ClubStuffRole;
const { APPLYING } = ClubMemberState;

/** Makes a friend accept an invitation. Returns the reply that the sender sees, or "". */
export function acceptCard(database: WorldDatabase, path: string, friendId: string): string {
  const friend = database.people.get(friendId);
  const [page, query] = path.replace(/^\//, '').split('?');
  const values = new URLSearchParams(query);
  const code = values.get('inviteCode');
  const isClub = page === 'pages/profile/index' && !values.has('sharedUserId');
  if (!friend || !(code || isClub)) return '';
  try {
    if (code) {
      const { role } = acceptInvitation(database, code, friend.id, Date.now());
      const { nickname: name, avatar: headshot } = friend;
      // Someone who already has a coach profile keeps it; a first-time coach gets one from their
      // nickname and avatar.
      if (role === COACH && !friend.coach) {
        database.people.put({ ...friend, coach: { name, label: '俱乐部教练', headshot } });
      }
    } else {
      // A club's account has the id of its founder.
      const club = database.clubStaff.find(
        ({ personId, role }) => personId === values.get('userId') && role === BOSS,
      );
      const application = { clubId: club?.clubId ?? '', personId: friend.id, reason: '' };
      const { state } = join(database, application, Date.now());
      if (state === APPLYING) return `${friend.nickname}申请了加入，请在“消息”里通过`;
    }
    return `${friend.nickname}接受了邀请`;
  } catch (error) {
    // A broken rule becomes text that the sender can read, while other errors go on to the caller.
    if (error instanceof ApiError) return `${friend.nickname}看到的是：${error.message}`;
    throw error;
  }
}
