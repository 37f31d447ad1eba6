/*
 * Draws an organiser as a card with portrait, name, tag, number of campaigns and a button to the
 * profile, plus a matching skeleton for the loading state. The data is a Partner from
 * ClubPartnersViewModel, in which both user and partnerInfo may be missing.
 */
import { Star } from 'lucide-react';
import { openProfilePage } from '#/profile/routes';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { Avatar } from '#/widgets/people/Avatar';
import { SkeletonText } from '#/widgets/stateViews/Skeleton';
import type { Partner } from './ClubPartnersViewModel';
import styles from './partners.module.css';

/** An organiser of a brand. A tap opens their profile. */
export function OrganiserCard({ item: { user, partnerInfo, postCount } }: RowProps<Partner>) {
  // Just the first tag is shown: ['攀岩', '徒步'] gives the label '攀岩主理人'. Without tags or
  // partnerInfo, tag is undefined and the label is left out.
  const [tag] = partnerInfo?.tags ?? [];
  // The name falls back to the nickname with ||, so an empty name counts as missing too. Without a
  // user the button does nothing.
  return (
    <article className={styles.card}>
      <AppImage src={user?.avatarUrl} width={80} height={80} radius={4} />
      <div className={styles.texts}>
        <h3>
          {partnerInfo?.name || user?.nickname}
          {tag && (
            <span className={styles.tag}>
              <Star size={10} fill="currentColor" aria-hidden />
              {tag}主理人
            </span>
          )}
        </h3>
        <p>组织过{postCount}场活动</p>
        <div className={styles.person}>
          <Avatar url={user?.avatarUrl} size={16} />
          <span>{user?.nickname}</span>
        </div>
      </div>
      <button
        type="button"
        className={styles.open}
        aria-label={`看看${user?.nickname}`}
        onClick={() => user && openProfilePage(user.id, user)}
      >
        <span>看看TA</span>
      </button>
    </article>
  );
}

export function OrganiserSkeleton() {
  // Image size and classes repeat those of the card, so that the layout holds when the data
  // arrives; change both together.
  return (
    <div className={styles.card}>
      <AppImage src={undefined} width={80} height={80} radius={4} />
      <div className={styles.texts}>
        <h3>
          <SkeletonText width={100} />
        </h3>
        <p>
          <SkeletonText width={120} />
        </p>
        <div className={styles.person}>
          <SkeletonText width={60} />
        </div>
      </div>
    </div>
  );
}
