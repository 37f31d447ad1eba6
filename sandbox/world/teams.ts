import type { Person } from './people.ts';
import { days } from './time.ts';

/** People who walk a route together. */
export interface Team {
  id: string;
  name: string;
  routeId: string;
  memberIds: readonly string[];
  /** How each member's workout went when their phone told it last. */
  summaries: Readonly<Record<string, TeamSummary>>;
}

export interface TeamSummary {
  metres: number;
  /** As phones count it. */
  energy: number;
  seconds: number;
  steps: number;
}

/** Whoever has its id may join the team. */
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

/** One of these is where the team of the sandbox's walkers is; they lie side by side. */
export const walkedRouteIds = ['jiuxi', 'langdang', 'yunqi', 'meijiawu'] as const;
export const walkingTeamId = 'tea-hill-walkers';
/** Printed when the sandbox starts. */
export const standingInvitation = 'walk-with-us';

/** A team that is always on its way, for whoever wants to see one. */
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
