/*
 * Opens the club creation and, once that reports success, celebrates it and may lead on to a first
 * post.
 */
import { ChevronRight } from 'lucide-react';
import { createClubRoute } from '#/club/routes';
import { openRoute } from '#/navigation/openRoute';
import { useLateResult } from '#/navigation/pageHooks';
import { openCreatePost } from '#/post/routes';
import styles from './foundClubBanner.module.css';

/** Shown to users without a club. */
export function FoundClubBanner() {
  useLateResult(createClubRoute, celebrate);
  return (
    <button
      type="button"
      className={styles.banner}
      onClick={async () => celebrate(await openRoute(createClubRoute))}
    >
      入驻俱乐部 发布活动
      <ChevronRight size={20} aria-hidden />
    </button>
  );
}

/**
 * Serves both the click and `useLateResult`. Any result but the success text is ignored, and the
 * sheet's code is loaded only when it is needed. The post editor opens only if the sheet gives a
 * truthy answer.
 */
async function celebrate(result: unknown): Promise<void> {
  if (result !== 'create_club_success') return;
  const { showClubFoundedSheet } = await import('./clubFoundedSheet');
  if (await showClubFoundedSheet()) openCreatePost({ action: 'create' });
}
