/*
 * Looks up a team invitation by its token, once to describe the team and once to let a person join
 * it. Describing needs nothing but the token, while accepting also needs a phone number and an SMS
 * code.
 */
import { Type } from '#/proto/gen/together_pb';
import { changeTeam, tellTeam } from '../live/events.ts';
import { recognise } from '../methods/auth.ts';
import { findInvitation, joinTeam } from '../rules/teams.ts';
import type { WorldDatabase } from '../world/index.ts';

/** Describes the team to the invited person. */
export function describeTeamInvitation({ token }: { token: string }, database: WorldDatabase) {
  const { teamId, inviterId } = findInvitation(database, token, Date.now());
  const { people, routes, teams } = database;
  // An id without a stored team falls back to no route and no members, so the count is 0 and the
  // route's texts are empty.
  const { routeId = '', memberIds = [] } = teams.get(teamId) ?? {};
  const inviter = people.get(inviterId);
  const route = routes.get(routeId);
  return {
    inviter: inviter?.nickname || '朋友',
    avatar: inviter?.avatar ?? '',
    route: route?.title ?? '',
    picture: route?.cover.path ?? '',
    memberCount: memberIds.length,
  };
}

/** Logs the person in and adds them to the team. */
export function acceptTeamInvitation(
  { token, cellphone, smsCode }: Record<'token' | 'cellphone' | 'smsCode', string>,
  database: WorldDatabase,
) {
  const { teamId } = findInvitation(database, token, Date.now());
  const { id, nickname } = recognise(cellphone, smsCode, database);
  // The team that changeTeam returns is the one whose members are told and counted below.
  const team = changeTeam(database, id, () => joinTeam(database, id, teamId));
  tellTeam(database, team, id, {
    case: 'teamMemberUpdated',
    value: { userProfile: { id, nickname }, type: Type.JOIN },
  });
  return { nickname: nickname || '新朋友', memberCount: team.memberIds.length };
}
