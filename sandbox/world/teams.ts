import type { Person } from './people.ts';
import { days } from './time.ts';

/** People who follow a route together. */
export interface Team {
  id: string;
  name: string;
  routeId: string;
  memberIds: readonly string[];
  /** The latest summary of each member's workout, as their phone has sent it. */
  summaries: Readonly<Record<string, TeamSummary>>;
}

export interface TeamSummary {
  metres: number;
  /** In the phone's unit. */
  energy: number;
  seconds: number;
  steps: number;
}

/** Anyone with the id may join the team. */
export interface TeamInvitation {
  id: string;
  teamId: string;
  inviterId: string;
  expiresAt: number;
}

export interface TeamWorld {
  teams: Team[];
  teamInvitations: TeamInvitation[];
}

/** The team of the sandbox's walkers follows one of these. They are close to each other. */
export const walkedRouteIds = ['jiuxi', 'langdang', 'yunqi', 'meijiawu'] as const;
export const walkingTeamId = 'tea-hill-walkers';
/** The sandbox prints this invitation at its start. */
export const standingInvitation = 'walk-with-us';

/** A team that is always on its way, so that developers can see one. */
export function createTeams(people: readonly Person[], now: number): TeamWorld {
  const members = ['顾盼', '谢临', '罗依依', '潘达'];
  const memberIds = people.flatMap(({ id, nickname }) => (members.includes(nickname) ? id : []));
  const [inviterId = ''] = memberIds;
  return {
    teams: [
      {
        id: walkingTeamId,
        name: '茶山慢走队',
        routeId: walkedRouteIds[0],
        memberIds,
        summaries: {},
      },
    ],
    teamInvitations: [
      { id: standingInvitation, teamId: walkingTeamId, inviterId, expiresAt: now + days(365) },
    ],
  };
}
