/*
 * Defines the route of the team invitation sheet and the function that opens it.
 */
import { openRoute } from '#/navigation/openRoute';
import { requireExtra } from '#/navigation/routeArgs';
import type { FullScreenRouteDef } from '#/navigation/routeDef';

export interface TeamInviteRouteArgs {
  teamId: string;
  routeName: string;
  routeDescription: string;
  /** The URL of the picture. */
  routeCover: string;
}

/**
 * Callers must name the team. The texts may be left out, as `readArgs` fills them in.
 */
type GivenArgs = Partial<TeamInviteRouteArgs> & { teamId: string };

export const teamInviteRoute: FullScreenRouteDef<TeamInviteRouteArgs> = {
  prefix: '',
  name: '/team_invite_member',
  translucent: true,
  barrier: 'var(--color-shade-30)',
  motion: 'sheet',
  page: () => import('./inviting/TeamInvitePage'),
  // The given values are spread last, so they win over the empty defaults.
  readArgs: (state) => ({
    routeName: '',
    routeDescription: '',
    routeCover: '',
    ...requireExtra<GivenArgs>(state),
  }),
};

export const openTeamInvite = (args: GivenArgs) => openRoute(teamInviteRoute, {}, args);
