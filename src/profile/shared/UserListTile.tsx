import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { Avatar } from '#/widgets/people/Avatar';
import { GenderIcon } from '#/widgets/people/GenderIcon';
import { openProfilePage } from '../routes';
import styles from './userListTile.module.css';

interface UserListTileProps {
  user: UserBaseProfile;
  /** Takes the person off the list; awaited, and meanwhile the button takes no taps. */
  onRemove: (user: UserBaseProfile) => unknown;
}

export function UserListTile({ user, onRemove }: UserListTileProps) {
  return (
    <div className={styles.tile}>
      <button
        type="button"
        aria-label={user.nickname}
        onClick={() => openProfilePage(user.id, user)}
      >
        <Avatar url={user.avatarUrl} size={56} />
      </button>
      <div className={styles.words}>
        <div className={styles.name}>
          <span>{user.nickname}</span>
          <GenderIcon gender={user.gender} />
        </div>
        {user.sign && <p className={styles.sign}>{user.sign}</p>}
      </div>
      <PillButton size="small" className={styles.remove} onClick={() => onRemove(user)}>
        移出
      </PillButton>
    </div>
  );
}
