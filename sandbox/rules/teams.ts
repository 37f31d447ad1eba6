import { randomUUID } from 'node:crypto';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { Team, TeamWorld } from '../world/teams.ts';

type TeamBooks = ReadonlyDatabase<TeamWorld>;

/** The only place where the books are opened for writing. */
const write = (books: TeamBooks) => books as Database<TeamWorld>;

export const findTeamOf = (books: TeamBooks, personId: string): Team | undefined =>
  books.teams.find(({ memberIds }) => memberIds.includes(personId));

/** Where its members hear of each other. */
export const topicOfTeam = ({ id }: Team): string => `downlink/together/team/${id}/events`;

export function foundTeam(books: TeamBooks, personId: string, routeId: string, name: string): Team {
  leaveTeam(books, personId);
  return write(books).teams.put({ id: randomUUID(), name, routeId, memberIds: [personId] });
}

export function joinTeam(books: TeamBooks, personId: string, teamId: string): Team {
  const team = books.teams.get(teamId);
  if (!team) throw new ApiError(404, 'TEAM_NOT_FOUND', '没有找到这支队伍');
  if (team.memberIds.includes(personId)) return team;
  leaveTeam(books, personId);
  return write(books).teams.put({ ...team, memberIds: [...team.memberIds, personId] });
}

/** Nobody walks with two teams at once. */
function leaveTeam(books: TeamBooks, personId: string): void {
  const team = findTeamOf(books, personId);
  if (!team) return;
  const memberIds = team.memberIds.filter((id) => id !== personId);
  if (memberIds.length > 0) write(books).teams.put({ ...team, memberIds });
  else write(books).teams.remove(team.id);
}
