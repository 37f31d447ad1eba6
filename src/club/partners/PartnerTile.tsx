/*
 * Draws a brand's organiser as a compact tile that is one large button to their profile.
 */
import { Star } from 'lucide-react';
import { openProfilePage } from '#/profile/routes';
import { AppImage } from '#/widgets/image/AppImage';
import type { Partner } from './ClubPartnersViewModel';
import styles from './partners.module.css';

/** An organiser on the home page of a brand. */
export function PartnerTile({ partner: { user, partnerInfo, postCount } }: { partner: Partner }) {
  // The content uses span, strong and small because a button may not contain block elements such
  // as headings. All tags are shown here, joined by spaces: ['攀岩', '徒步'] becomes '攀岩 徒步'.
  return (
    <button
      type="button"
      className={styles.tile}
      onClick={() => user && openProfilePage(user.id, user)}
    >
      <AppImage className={styles.tilePortrait} src={user?.avatarUrl} width={76} height={76} />
      <span className={styles.tileTexts}>
        <strong>
          <span>{partnerInfo?.name || user?.nickname}</span>
          <Star size={12} fill="currentColor" aria-hidden />
        </strong>
        <small>{partnerInfo?.tags.join(' ')}</small>
        <small>组织{postCount}场活动</small>
      </span>
    </button>
  );
}
