import { type RefObject, useEffect, useState } from 'react';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { CampaignListViewModel } from '#/post/shared/CampaignListViewModel';
import type { CampaignItem } from '#/post/shared/campaignItem';
import { curatedPosts } from './curatedPosts';

const hourMs = 3_600_000;
const maxAgeMs = hourMs;
/** A new list begins at its top, so somebody who reads further down keeps the old one until the next day. */
const maxAgeWhileReadingMs = 8 * hourMs;

/**
 * Loads the list anew when the user comes back to it after a long time: phones keep the app open for days, and the
 * campaigns of the first day are over by then.
 */
export function useFreshList<Item extends CampaignItem>(
  model: CampaignListViewModel<Item>,
  scroller: RefObject<HTMLElement | null>,
  isShown: boolean,
): void {
  const [last] = useState(() => ({ loadedAt: Date.now() }));

  async function renew() {
    const { current: page } = scroller;
    if (!isShown || !page) return;
    const isReading = page.scrollTop > window.innerHeight;
    const maxAge = isReading ? maxAgeWhileReadingMs : maxAgeMs;
    if (Date.now() - last.loadedAt < maxAge) return;

    const oldItems = model.viewState.data?.items;
    curatedPosts.refresh();
    await model.refreshQuietly();
    // After a failure, the next return tries again.
    if (model.viewState.data?.items === oldItems) return;
    last.loadedAt = Date.now();
    if (isReading) page.scrollTop = 0;
  }

  useRefreshOnReturn(renew);
  // biome-ignore lint/correctness/useExhaustiveDependencies: also when the user chooses the tab of this list
  useEffect(() => void renew(), [isShown]);
}
