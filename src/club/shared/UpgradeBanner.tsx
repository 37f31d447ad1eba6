/*
 * Renders a banner whose main area opens the paywall for the given club. The close button is a
 * sibling of that area, not a child, so a tap on it doesn't open the paywall too.
 */
import { X } from 'lucide-react';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { openCreatePostPaywall } from '../routes';
import styles from './upgradeBanner.module.css';

interface UpgradeBannerProps {
  clubId: string;
  /**
   * Defaults to an empty string, since the template would otherwise print "undefined" as a class.
   */
  className?: string;
  /** Adds a close button. */
  onClose?: () => void;
}

/** Offers the professional edition to the owner of the club. */
export function UpgradeBanner({ clubId, className = '', onClose }: UpgradeBannerProps) {
  return (
    <div className={`${styles.banner} ${className}`}>
      <button
        type="button"
        className={styles.offer}
        onClick={() => openCreatePostPaywall({ fromClubPage: true, clubID: clubId })}
      >
        <span>
          <strong>升级俱乐部专业版</strong>
          <small>更多权益，让活动更好办</small>
        </span>
        <span className={styles.upgrade}>
          <span>去升级</span>
        </span>
      </button>
      {onClose && <IconLabelButton icon={<X size={16} />} name="关闭" onClick={onClose} />}
    </div>
  );
}
