/*
 * Renders a person in the lists for a club's staff, with room for details below the name and for
 * buttons at the end. Only the picture is a button that opens the profile, so the buttons in
 * `actions` are not nested in another one. The skeleton builds on the same row styles.
 */
import type { ReactNode } from 'react';
import { openProfilePage } from '#/profile/routes';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { GenderIcon } from '#/widgets/people/GenderIcon';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './clubPersonRow.module.css';

interface ClubPersonRowProps {
  person: UserBaseProfile;
  /** Shown below the name. */
  children?: ReactNode;
  /** Buttons at the end of the row. */
  actions?: ReactNode;
}

/**
 * Shared by the row and its skeleton, so the picture takes the same space before and after
 * loading.
 */
const faceSize = 56;

/** A person in the lists of a club's staff. A tap on the picture opens their profile. */
export function ClubPersonRow({ person, children, actions }: ClubPersonRowProps) {
  const { id, gender, avatarUrl } = person;
  // An empty nickname falls back to the id, so neither the row nor the label of the picture is
  // left without a name.
  const name = person.nickname || id;
  return (
    <div className={styles.row}>
      <button
        type="button"
        className={styles.face}
        aria-label={`${name}的主页`}
        onClick={() => openProfilePage(id, person)}
      >
        <Avatar url={avatarUrl} size={faceSize} />
      </button>
      <div className={styles.words}>
        <p className={styles.name}>
          <span>{name}</span>
          <GenderIcon gender={gender} />
        </p>
        {children}
      </div>
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  );
}

/** A skeleton that fills the screen. */
export function ClubPeopleSkeleton() {
  // Each of the eight rows has a line for the name and one for `children`. A list whose rows have
  // no details gets lower rows once it has loaded.
  return (
    <Skeleton count={8}>
      <div className={styles.row}>
        <AppImage src={undefined} width={faceSize} height={faceSize} radius="circle" />
        <div className={styles.words}>
          <p>
            <SkeletonText width={96} />
          </p>
          <p>
            <SkeletonText width="60%" />
          </p>
        </div>
      </div>
    </Skeleton>
  );
}
