/*
 * Keeps walking teams and the invitations to them. A person is in one team at a time: founding or
 * joining a team first takes them out of their present one through `leaveTeam`. The rules that act
 * within a team go through `requireTeam`, which refuses outsiders. Changes to a team write a new
 * copy of the record with `put` instead of editing the old one.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { Team, TeamInvitation, TeamSummary, TeamWorld } from '../world/teams.ts';
import { days } from '../world/time.ts';

type TeamDb = ReadonlyDatabase<TeamWorld>;

/** Write access, for the rules in this file only. */
const writable = (db: TeamDb) => db as Database<TeamWorld>;

const invitationLifetime = days(7);

export const findTeamOf = (db: TeamDb, personId: string): Team | undefined =>
  db.teams.find(({ memberIds }) => memberIds.includes(personId));

/** The topic of the live link for events of this team. */
export const topicOfTeam = ({ id }: Team): string => `downlink/together/team/${id}/events`;

/** Returns the person's team. Throws if they have none, or if `teamId` is another one. */
export function requireTeam(db: TeamDb, personId: string, teamId?: string): Team {
  const team = findTeamOf(db, personId);
  // Without `teamId`, whichever team the person has will do.
  if (team && (teamId === undefined || team.id === teamId)) return team;
  throw new ApiError(403, 'NOT_IN_TEAM', '你不在这支队伍里');
}

export function foundTeam(db: TeamDb, personId: string, routeId: string, name: string): Team {
  leaveTeam(db, personId);
  const team = { id: randomUUID(), name, routeId, memberIds: [personId], summaries: {} };
  return writable(db).teams.put(team);
}

export function joinTeam(db: TeamDb, personId: string, teamId: string): Team {
  const team = db.teams.get(teamId);
  if (!team) throw new ApiError(404, 'TEAM_NOT_FOUND', '没有找到这支队伍');
  // This must come before `leaveTeam`. Otherwise a member who joins again would leave, and the
  // write below would add their id a second time to the older list in `team`.
  if (team.memberIds.includes(personId)) return team;
  leaveTeam(db, personId);
  return writable(db).teams.put({ ...team, memberIds: [...team.memberIds, personId] });
}

export function switchRoute(db: TeamDb, personId: string, routeId: string): Team {
  return writable(db).teams.put({ ...requireTeam(db, personId), routeId });
}

export function noteSummary(
  db: TeamDb,
  personId: string,
  teamId: string,
  summary: TeamSummary,
): Team {
  const team = requireTeam(db, personId, teamId);
  // A person has one summary for each team, so a newer one replaces the last.
  const summaries = { ...team.summaries, [personId]: summary };
  return writable(db).teams.put({ ...team, summaries });
}

export function invite(db: TeamDb, personId: string, teamId: string, now: number): TeamInvitation {
  requireTeam(db, personId, teamId);
  return writable(db).teamInvitations.put({
    id: randomBytes(18).toString('base64'),
    teamId,
    inviterId: personId,
    expiresAt: now + invitationLifetime,
  });
}

/** An invitation ends when its sender leaves the team. */
export function findInvitation(db: TeamDb, token: string, now: number): TeamInvitation {
  const invitation = db.teamInvitations.get(token);
  const team = invitation && db.teams.get(invitation.teamId);
  // At the exact moment of `expiresAt` the invitation has already ended. An unknown token, a late
  // one, a deleted team and a sender who has left all give the same error.
  if (invitation && invitation.expiresAt > now && team?.memberIds.includes(invitation.inviterId)) {
    return invitation;
  }
  throw new ApiError(404, 'INVITATION_ENDED', '这个邀请已经失效了');
}

/** Deletes a team without members. */
export function leaveTeam(db: TeamDb, personId: string): void {
  const team = findTeamOf(db, personId);
  if (!team) return;
  const memberIds = team.memberIds.filter((id) => id !== personId);
  // The summary goes with the member, so `summaries` keeps no entry for someone who has left.
  const { [personId]: _, ...summaries } = team.summaries;
  if (memberIds.length > 0) writable(db).teams.put({ ...team, memberIds, summaries });
  else writable(db).teams.remove(team.id);
}
