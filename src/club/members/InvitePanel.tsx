import { Plus } from 'lucide-react';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './members.module.css';

interface InvitePanelProps {
  tip?: string;
  action: string;
  onInvite: () => unknown;
}

/** Heads a list of people with the way to get more of them. */
export function InvitePanel({ tip, action, onInvite }: InvitePanelProps) {
  return (
    <div className={styles.invite}>
      {tip && <p>{tip}</p>}
      <PillButton className={styles.inviteButton} onClick={onInvite}>
        <Plus size={18} strokeWidth={2.5} aria-hidden />
        {action}
      </PillButton>
    </div>
  );
}
