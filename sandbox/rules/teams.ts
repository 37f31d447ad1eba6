import { randomBytes, randomUUID } from 'node:crypto';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { Team, TeamInvitation, TeamSummary, TeamWorld } from '../world/teams.ts';
import { days } from '../world/time.ts';

type TeamBooks = ReadonlyDatabase<TeamWorld>;

/** The only place where the books are opened for writing. */
const write = (books: TeamBooks) => books as Database<TeamWorld>;

const invitationLifetime = days(7);

export const findTeamOf = (books: TeamBooks, personId: string): Team | undefined =>
  books.teams.find(({ memberIds }) => memberIds.includes(personId));

/** Where its members hear of each other. */
export const topicOfTeam = ({ id }: Team): string => `downlink/together/team/${id}/events`;

/** The team that somebody speaks for; nobody learns anything of another one. */
export function requireTeam(books: TeamBooks, personId: string, teamId?: string): Team {
  const team = findTeamOf(books, personId);
  if (team && (teamId === undefined || team.id === teamId)) return team;
  throw new ApiError(403, 'NOT_IN_TEAM', '你不在这支队伍里');
}

export function foundTeam(books: TeamBooks, personId: string, routeId: string, name: string): Team {
  leaveTeam(books, personId);
  const team = { id: randomUUID(), name, routeId, memberIds: [personId], summaries: {} };
  return write(books).teams.put(team);
}

export function joinTeam(books: TeamBooks, personId: string, teamId: string): Team {
  const team = books.teams.get(teamId);
  if (!team) throw new ApiError(404, 'TEAM_NOT_FOUND', '没有找到这支队伍');
  if (team.memberIds.includes(personId)) return team;
  leaveTeam(books, personId);
  return write(books).teams.put({ ...team, memberIds: [...team.memberIds, personId] });
}

export function switchRoute(books: TeamBooks, personId: string, routeId: string): Team {
  return write(books).teams.put({ ...requireTeam(books, personId), routeId });
}

export function noteSummary(
  books: TeamBooks,
  personId: string,
  teamId: string,
  summary: TeamSummary,
): Team {
  const team = requireTeam(books, personId, teamId);
  const summaries = { ...team.summaries, [personId]: summary };
  return write(books).teams.put({ ...team, summaries });
}

export function invite(
  books: TeamBooks,
  personId: string,
  teamId: string,
  now: number,
): TeamInvitation {
  requireTeam(books, personId, teamId);
  return write(books).teamInvitations.put({
    id: randomBytes(18).toString('base64'),
    teamId,
    inviterId: personId,
    expiresAt: now + invitationLifetime,
  });
}

/** An invitation is worth as much as its sender: nobody invites to a team that they have left. */
export function findInvitation(books: TeamBooks, token: string, now: number): TeamInvitation {
  const invitation = books.teamInvitations.get(token);
  const team = invitation && books.teams.get(invitation.teamId);
  if (invitation && invitation.expiresAt > now && team?.memberIds.includes(invitation.inviterId)) {
    return invitation;
  }
  throw new ApiError(404, 'INVITATION_ENDED', '这个邀请已经失效了');
}

/** Nobody walks with two teams at once. */
export function leaveTeam(books: TeamBooks, personId: string): void {
  const team = findTeamOf(books, personId);
  if (!team) return;
  const memberIds = team.memberIds.filter((id) => id !== personId);
  const { [personId]: _, ...summaries } = team.summaries;
  if (memberIds.length > 0) write(books).teams.put({ ...team, memberIds, summaries });
  else write(books).teams.remove(team.id);
}
