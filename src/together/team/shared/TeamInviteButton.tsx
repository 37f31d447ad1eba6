import { UserPlus } from 'lucide-react';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { inviteToTeam } from '../inviting/inviteToTeam';
import styles from './teamInviteButton.module.css';

interface TeamInviteButtonProps {
  /** Without it, the button invites to the user's team, whatever its route is. */
  routeId?: string | undefined;
  className?: string | undefined;
}

/** Invites a friend to walk along. Makes a team for the route if the user has none. */
export function TeamInviteButton({ routeId, className = '' }: TeamInviteButtonProps) {
  const [invite, isBusy] = useBusyAction(() => inviteToTeam(routeId));
  return (
    <button
      type="button"
      className={`${styles.invite} ${className}`}
      aria-busy={isBusy}
      onClick={invite}
    >
      <UserPlus size={14} aria-hidden />
      邀请队友
    </button>
  );
}
