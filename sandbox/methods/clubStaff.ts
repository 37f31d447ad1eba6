/*
 * Lists a club's staff and the clubs that a person works for, and lets managers remove staff or
 * invite new ones. A staff record ties a person to a club with one role, and the queries filter
 * these records by role. Reading happens here, while changes go to the club rules together with
 * the caller as actor.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { ClubStuffSchema } from '#/proto/gen/peltra/club_stuff_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { checkManages, invite, isManaging, removeStaff } from '../rules/clubs.ts';
import type { ClubStaff } from '../world/clubs.ts';
import { actorFor, findClub } from './clubs.ts';
import { sortByPosition } from './paging.ts';
import { describePerson } from './profiles.ts';

const { BOSS, MANAGER, COACH } = ClubStuffRole;

/** Roles that a club's page shows. Partners of a brand have their own list. */
const shownRoles = [BOSS, MANAGER, COACH];

function describeStaff(
  { personId, role }: ClubStaff,
  call: Call,
): MessageInitShape<typeof ClubStuffSchema>[] {
  // Returns a list of one or none, so that `flatMap` in the caller drops staff without a person
  // record.
  const person = call.database.people.get(personId);
  if (!person) return [];
  const { nickname, avatarUrl, gender, sign } = describePerson(person, call);
  // The default applies only when `coach` is undefined: the card then shows the person's own
  // nickname and picture with an empty label.
  const { coach = { name: person.nickname, label: '', headshot: person.avatar } } = person;
  return [
    {
      userId: personId,
      nickname,
      avatarUrl,
      gender,
      role,
      profile: sign,
      professionInfo: {
        name: coach.name,
        label: coach.label,
        headshotUrl: call.link(coach.headshot),
      },
    },
  ];
}

export const clubStaffMethods = implement(PeltraService, {
  /** Without `roles`, lists the clubs that the person manages. */
  listStuffClubs({ stuffId, roles }, call) {
    // An empty id means the caller.
    const personId = stuffId || call.person.id;
    const posts = call.database.clubStaff.filter(
      (post) =>
        post.personId === personId &&
        (roles.length === 0 ? isManaging(post.role) : roles.includes(post.role)),
    );
    return {
      stuffClubs: posts.map(({ clubId, role }) => {
        const { name, logo, sign } = findClub(clubId, call);
        return { clubId, name, avatarUrl: call.link(logo), sign, role };
      }),
    };
  },

  /** All staff are public. The list of one role is only for managers. */
  listClubStuffs({ clubId, role }, call) {
    // Called only for its 404, as the result isn't used.
    findClub(clubId, call);
    if (role) checkManages(call.database, actorFor(call, clubId));
    // An unset role is 0 and leads to the public list. Asking for one role can also return roles
    // outside `shownRoles`.
    const staff = call.database.clubStaff.filter(
      (one) => one.clubId === clubId && (role ? one.role === role : shownRoles.includes(one.role)),
    );
    // Sorts by the numeric value of the role, so the order depends on the numbers in the enum.
    return {
      clubStuffs: sortByPosition(staff, (one) => [one.role]).flatMap((one) =>
        describeStaff(one, call),
      ),
    };
  },

  removeClubStuff({ stuffId, role }, call) {
    removeStaff(call.database, actorFor(call), { personId: stuffId, role });
    return {};
  },

  getInviteCode({ role }, call) {
    // The code that people pass on is the id of the invitation itself.
    return { inviteCode: invite(call.database, actorFor(call), role).id };
  },
});
