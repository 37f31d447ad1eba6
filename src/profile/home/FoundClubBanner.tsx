import { ChevronRight } from 'lucide-react';
import { createClubRoute } from '#/club/routes';
import { openRoute } from '#/navigation/openRoute';
import { openCreatePost } from '#/post/routes';
import styles from './foundClubBanner.module.css';

/** For people who run no club yet. */
export function FoundClubBanner() {
  return (
    <button type="button" className={styles.banner} onClick={foundClub}>
      入驻俱乐部 发布活动
      <ChevronRight size={20} aria-hidden />
    </button>
  );
}

async function foundClub(): Promise<void> {
  const result = await openRoute(createClubRoute);
  if (result !== 'create_club_success') return;
  const { showClubFoundedSheet } = await import('./clubFoundedSheet');
  if (await showClubFoundedSheet()) openCreatePost({ action: 'create' });
}
