/*
 * Renders one person as a list row, plus a matching placeholder for loading. Passing `onRemove`
 * switches the row to its removable form, with a larger avatar and a second button. The skeleton
 * takes a flag for the same choice, and both set `data-removable` for the shared styles.
 */
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { GenderIcon } from '#/widgets/people/GenderIcon';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { openProfilePage } from '../routes';
import styles from './userListTile.module.css';

interface UserListTileProps {
  user: UserBaseProfile;
  /** Removes the person from the list. The button is disabled until the promise settles. */
  onRemove?: (user: UserBaseProfile) => unknown;
}

/** A person in a list. A tap opens the profile. */
export function UserListTile({ user, onRemove }: UserListTileProps) {
  // A removable row leaves out an empty signature, while a plain row fills the space with a stock
  // phrase.
  const sign = user.sign || (onRemove ? '' : 'TA还很懒，没有留下什么...');
  // The two buttons are siblings, not nested, so a tap on the removing one does not also open the
  // profile.
  return (
    <div className={styles.tile} data-removable={!!onRemove}>
      <button
        type="button"
        className={styles.person}
        onClick={() => openProfilePage(user.id, user)}
      >
        <Avatar className={styles.avatar} url={user.avatarUrl} size={onRemove ? 56 : 48} />
        <span className={styles.words}>
          <span className={styles.name}>
            <span>{user.nickname}</span>
            <GenderIcon gender={user.gender} />
          </span>
          {sign && <span className={styles.sign}>{sign}</span>}
        </span>
      </button>
      {onRemove && (
        <PillButton
          size="small"
          tone="plain"
          className={styles.remove}
          about={user.nickname}
          onClick={() => onRemove(user)}
        >
          移出
        </PillButton>
      )}
    </div>
  );
}

export function UserListSkeleton({ isRemovable = false }: { isRemovable?: boolean }) {
  // Must match the avatar sizes in `UserListTile`, 56 when removable and 48 otherwise, or the rows
  // would jump when the people arrive.
  const size = isRemovable ? 56 : 48;
  return (
    <Skeleton count={8}>
      <div className={styles.tile} data-removable={isRemovable}>
        <div className={styles.person}>
          <AppImage src={undefined} width={size} height={size} radius="circle" />
          <span className={styles.words}>
            <span className={styles.name}>
              <SkeletonText width={96} />
            </span>
            <span className={styles.sign}>
              <SkeletonText width="70%" />
            </span>
          </span>
        </div>
      </div>
    </Skeleton>
  );
}
