import { routeClient, teamClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { rememberPlace } from '#/navigation/place';
import type { Team } from '#/proto/gen/team_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { openTeamInvite } from '../routes';
import { currentTeam } from '../shared/currentTeam';

/**
 * Invites to the user's team for the route, and makes it if there is none. Without a route, invites to any team. Opens
 * nothing if the user goes elsewhere meanwhile.
 */
export async function inviteToTeam(routeId?: string): Promise<void> {
  const isHere = rememberPlace();
  const team = await findOrMakeTeam(routeId, isHere);
  if (!team) return;
  currentTeam.setValue(team);
  const request = routeClient().callGetRoute({ id: team.currentRouteId });
  const { route } = (await wrapAsViewState(request)).data ?? {};
  if (!isHere()) return;
  void openTeamInvite({
    teamId: team.id,
    routeName: route?.title ?? '',
    routeDescription: route?.description ?? '',
    routeCover: route?.cover?.url ?? '',
  });
}

/**
 * Asks the backend first: the user may have joined a team on another phone, or the answer to an earlier try was lost.
 * To make another team is to leave the first one.
 */
async function findOrMakeTeam(
  routeId: string | undefined,
  isHere: () => boolean,
): Promise<Team | undefined> {
  const { data } = await awaitViewStateWithToast(fetchTeam());
  if (!data || !isHere()) return undefined;
  const team = data.currentTeam?.id ? data.currentTeam : undefined;
  if (routeId === undefined || team?.currentRouteId === routeId) return team;
  if (team && !(await confirmLeaving())) return undefined;
  const made = await wrapAsViewState(teamClient().callCreateTeam({ routeId }));
  if (made.data) return made.data.team;
  const { currentTeam: found } = (await fetchTeam()).data ?? {};
  if (found?.currentRouteId === routeId) return found;
  await awaitViewStateWithToast(made);
  return undefined;
}

const fetchTeam = () => wrapAsViewState(teamClient().callGetCurrentTeam({}));

async function confirmLeaving(): Promise<boolean> {
  const message = '为这条路线组队，会离开原来的队伍';
  return (await showConfirmDialog('你在另一条路线的队伍里', { message })) === 'right';
}
