/*
 * Opens the invitation sheet for the user's team on a given route, after finding that team or
 * making it. The route's texts are loaded at the same time, and the sheet opens with empty ones if
 * that fails. Without a team, nothing opens.
 */
import { routeClient, teamClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { Team } from '#/proto/gen/team_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { openTeamInvite } from '../routes';
import { currentTeam } from '../shared/currentTeam';

export async function inviteToRoute(routeId: string): Promise<void> {
  const [team, answer] = await Promise.all([
    findOrMakeTeam(routeId),
    wrapAsViewState(routeClient().callGetRoute({ id: routeId })),
  ]);
  if (!team) return;
  // Tells the subscribers of `currentTeam` at once, before the sheet opens.
  currentTeam.setValue(team);
  const route = answer.data?.route;
  void openTeamInvite({
    teamId: team.id,
    routeName: route?.title ?? '',
    routeDescription: route?.description ?? '',
    routeCover: route?.cover?.url ?? '',
  });
}

/**
 * Asks the backend for the team first: the user may have joined one on another phone, or the answer to an earlier try
 * was lost. Who makes another team leaves the first one.
 */
async function findOrMakeTeam(routeId: string): Promise<Team | undefined> {
  const { data } = await awaitViewStateWithToast(fetchTeam());
  if (!data) return undefined;
  if (data.currentTeam?.currentRouteId === routeId) return data.currentTeam;
  if (data.currentTeam?.id && !(await confirmLeaving())) return undefined;
  // No toast yet, since a failed call may still have made the team.
  const made = await wrapAsViewState(teamClient().callCreateTeam({ routeId }));
  if (made.data) return made.data.team;
  // Ask again after a failure. If the team is now on this route, only the answer was lost, and the
  // user needn't hear of it.
  const { currentTeam: team } = (await fetchTeam()).data ?? {};
  if (team?.currentRouteId === routeId) return team;
  await awaitViewStateWithToast(made);
  return undefined;
}

const fetchTeam = () => wrapAsViewState(teamClient().callGetCurrentTeam({}));

async function confirmLeaving(): Promise<boolean> {
  const message = '为这条路线组队，会离开原来的队伍';
  // Anything but the right button counts as staying in the old team.
  return (await showConfirmDialog('你在另一条路线的队伍里', { message })) === 'right';
}
