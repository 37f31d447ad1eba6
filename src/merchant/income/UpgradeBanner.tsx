/*
 * Offers the professional edition, with one button to the paywall and one to close the banner. It
 * keeps no state of its own: closing only calls `onClose`, so the parent has to stop rendering it.
 */
import { X } from 'lucide-react';
import { openCreatePostPaywall } from '#/club/routes';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './upgradeBanner.module.css';

/** Invites who owns the club to its professional edition. */
export function UpgradeBanner({ onClose }: { onClose: () => void }) {
  return (
    <section className={styles.banner} aria-label="升级俱乐部专业版">
      <p>
        <strong>升级俱乐部专业版</strong>
        <small>更多权益，让活动更好办</small>
      </p>
      <PillButton
        size="small"
        tone="dark"
        onClick={() => openCreatePostPaywall({ fromClubPage: true })}
      >
        去升级
      </PillButton>
      <IconLabelButton icon={<X size={16} />} name="关闭" onClick={onClose} />
    </section>
  );
}
