/*
 * Shows the picture, title, group, club and time of a campaign whose ticket was used, with one
 * button that closes the dialog. It only displays its props and makes no call to the backend.
 */
import { Clock, Users } from 'lucide-react';
import type { CampaignBaseInfo } from '#/proto/gen/peltra/campaign_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { formatTicketTimeRange } from '../shared/formatTicketTimeRange';
import usedUrl from './assets/ticket_used.svg';
import styles from './ticketUsedDialog.module.css';

interface TicketUsedDialogProps {
  /**
   * When undefined, the dialog still opens and confirms the check-in, but without a campaign
   * picture, title or club name.
   */
  campaign: CampaignBaseInfo | undefined;
  /**
   * May be empty: the dialog then shows 默认组. That is why the fallback uses `||`, as `??` would
   * keep an empty string.
   */
  groupName: string;
}

/** The proof that a ticket was used, for the people who check tickets. */
export function TicketUsedDialog({ campaign, groupName }: TicketUsedDialogProps) {
  // With `never` there is no value to answer with, so the button calls `answer()` without one.
  const answer = useAnswer<never>();
  // The empty default lets `media[0]` be read without a campaign. Only the first picture is used.
  const { media = [], title, club, startTime, endTime } = campaign ?? {};
  return (
    <div className={styles.stage}>
      <section className={styles.panel} role="dialog" aria-modal="true" aria-label="验票成功">
        <img className={styles.picture} src={usedUrl} alt="" />
        <h2>验票成功</h2>
        <ul>
          <li>
            {media[0] && <AppImage src={media[0].url} width={24} height={24} radius={4} />}
            <span>{title}</span>
          </li>
          <li>
            <Users size={18} aria-hidden />
            <span>{groupName || '默认组'}</span>
          </li>
          <li>
            <Avatar url={club?.avatarUrl} size={24} />
            <span>{club?.nickname}</span>
          </li>
          <li>
            <Clock size={18} aria-hidden />
            <span>{formatTicketTimeRange(startTime, endTime)}</span>
          </li>
        </ul>
        <PillButton className={styles.close} size="small" tone="dark" onClick={() => answer()}>
          出发，玩得开心
        </PillButton>
      </section>
    </div>
  );
}
