/*
 * Draws one participant as a button that opens their profile, with avatar, name, a line of text
 * and optional badges for tickets, insurance and check-in.
 */
import { Ticket } from 'lucide-react';
import { openProfilePage } from '#/profile/routes';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { Avatar } from '#/widgets/people/Avatar';
import { GenderIcon } from '#/widgets/people/GenderIcon';
import styles from './participants.module.css';

/**
 * `user` is required here, so whoever builds the list must first leave out entries without one.
 */
export interface Participant {
  user: UserBaseProfile;
  ticketNumber: number;
}

interface ParticipantRowProps {
  participant: Participant;
  /** Replaces the person's profile text. */
  note?: string;
  /** Like `isCheckedIn`, only set for the organiser. */
  isInsured?: boolean;
  isCheckedIn?: boolean;
}

/**
 * The default applies only when `note` is undefined. An empty note doesn't fall back to the
 * profile text but shows the placeholder, as does an empty profile text.
 */
export function ParticipantRow({
  participant: { user, ticketNumber },
  note = user.sign,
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
        <span className={styles.sign}>{note || 'TA还很懒，没有留下什么...'}</span>
      </span>
    </button>
  );
}

/**
 * Used only for more than one ticket. As an image with a label it is read out as '3张票', not as a
 * bare number.
 */
function TicketCountBadge({ count }: { count: number }) {
  return (
    <span className={styles.tickets} role="img" aria-label={`${count}张票`}>
      <Ticket size={10} />
      {count}
    </span>
  );
}
