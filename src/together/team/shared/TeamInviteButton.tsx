import { UserPlus } from 'lucide-react';
import { routeClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { Team } from '#/proto/gen/team_pb';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { openTeamInvite } from '../routes';
import styles from './teamInviteButton.module.css';

export function TeamInviteButton({ team }: { team: Team }) {
  const [open, isBusy] = useBusyAction(async () => {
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
