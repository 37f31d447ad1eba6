import { UserPlus } from 'lucide-react';
import { routeClient, teamClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { Team } from '#/proto/gen/team_pb';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { openTeamInvite } from '../routes';
import { currentTeam } from './currentTeam';
import styles from './teamInviteButton.module.css';

interface TeamInviteButtonProps {
  /** Without one, the button makes a team for the route first. */
  team: Team | undefined;
  routeId?: string;
}

export function TeamInviteButton({ team: ownTeam, routeId = '' }: TeamInviteButtonProps) {
  const [open, isBusy] = useBusyAction(async () => {
    const team = ownTeam ?? (await makeTeam(routeId));
    if (!team) return;
    const request = routeClient().callGetRoute({ id: team.currentRouteId });
    const { route } = (await wrapAsViewState(request)).data ?? {};
    void openTeamInvite({
      teamId: team.id,
      routeName: route?.title ?? '',
      routeDescription: route?.description ?? '',
      routeCover: route?.cover?.url ?? '',
    });
  });
  return (
    <button type="button" className={styles.invite} aria-busy={isBusy} onClick={open}>
      <UserPlus size={14} aria-hidden />
      邀请队友
    </button>
  );
}

async function makeTeam(routeId: string): Promise<Team | undefined> {
  const request = teamClient().callCreateTeam({ routeId });
  const { data } = await awaitViewStateWithToast(wrapAsViewState(request));
  if (data?.team) currentTeam.setValue(data.team);
  return data?.team;
}
