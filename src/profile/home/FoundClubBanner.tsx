import { ChevronRight } from 'lucide-react';
import { createClubRoute } from '#/club/routes';
import { openRoute } from '#/navigation/openRoute';
import styles from './foundClubBanner.module.css';

/** For people who run no club yet. */
export function FoundClubBanner() {
  return (
    <button type="button" className={styles.banner} onClick={() => openRoute(createClubRoute)}>
      入驻俱乐部 发布活动
      <ChevronRight size={20} aria-hidden />
    </button>
  );
}
