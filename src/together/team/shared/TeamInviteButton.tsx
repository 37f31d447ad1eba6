import { UserPlus } from 'lucide-react';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { inviteToRoute } from '../inviting/inviteToRoute';
import styles from './teamInviteButton.module.css';

interface TeamInviteButtonProps {
  routeId: string;
  className?: string | undefined;
}

/** Invites a friend to the user's team for a route. Makes the team first if there is none. */
export function TeamInviteButton({ routeId, className = '' }: TeamInviteButtonProps) {
  const [invite, isBusy] = useBusyAction(() => inviteToRoute(routeId));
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
