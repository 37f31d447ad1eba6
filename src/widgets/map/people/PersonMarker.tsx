import { memo } from 'react';
import { Avatar } from '../../people/Avatar';
import type { PersonOnMap } from './PeopleOnMap';
import styles from './personMarker.module.css';

interface PersonMarkerProps extends Omit<PersonOnMap, 'id' | 'position'> {
  /** The number of people who are merged into this marker. */
  othersCount?: number;
}

/** Memoized, since there may be hundreds. */
export const PersonMarker = memo(function PersonMarker({
  name,
  avatarUrl,
  nearness,
  speed,
  isMate,
  othersCount = 0,
}: PersonMarkerProps) {
  return (
    <div className={styles.person} data-mate={isMate || undefined}>
      <span className={styles.face}>
        <Avatar url={avatarUrl} size={32} />
        {othersCount > 0 && <Others count={othersCount} />}
        {speed && <span className={styles.speed}>{speed}</span>}
      </span>
      <span className={styles.label}>
        <span className={styles.nickname}>{name}</span>
        {nearness && <span className={styles.nearness}>{nearness}</span>}
      </span>
    </div>
  );
});

/** The number of people beside the user, shown at the user's own marker. */
export function OthersBesideOneself({ count }: { count: number }) {
  return (
    <div className={styles.oneself}>
      <Others count={count} />
    </div>
  );
}

function Others({ count }: { count: number }) {
  return (
    <span className={styles.others} role="img" aria-label={`还有${count}人`}>
      +{count}
    </span>
  );
}
