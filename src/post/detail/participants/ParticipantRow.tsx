import { Ticket } from 'lucide-react';
import { openProfilePage } from '#/profile/routes';
import type { ListCampaignDetailsResponse_Detail_ParticipateInfo } from '#/proto/gen/peltra/campaign_reading_pb';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { Avatar } from '#/widgets/people/Avatar';
import { GenderIcon } from '#/widgets/people/GenderIcon';
import styles from './participants.module.css';

export type Participant = ListCampaignDetailsResponse_Detail_ParticipateInfo & {
  user: UserBaseProfile;
};

interface ParticipantRowProps {
  participant: Participant;
  /** The organiser sees who is insured and who has checked in. */
  isInsured?: boolean;
  isCheckedIn?: boolean;
}

export function ParticipantRow({
  participant: { user, ticketNumber },
  isInsured,
  isCheckedIn,
}: ParticipantRowProps) {
  return (
    <button type="button" className={styles.row} onClick={() => openProfilePage(user.id)}>
      <span className={styles.face}>
        <Avatar url={user.avatarUrl} size={48} />
        {ticketNumber > 1 && <TicketCountBadge count={ticketNumber} />}
      </span>
      <span className={styles.words}>
        <span className={styles.name}>
          <span>{user.nickname || '新朋友'}</span>
          <GenderIcon gender={user.gender} />
          {isInsured && <small className={styles.insured}>已保障</small>}
          {isCheckedIn && <small className={styles.checkedIn}>已签到</small>}
        </span>
        <span className={styles.sign}>{user.sign || 'TA还很懒，没有留下什么...'}</span>
      </span>
    </button>
  );
}

function TicketCountBadge({ count }: { count: number }) {
  return (
    <span className={styles.tickets} role="img" aria-label={`${count}张票`}>
      <Ticket size={10} />
      {count}
    </span>
  );
}
