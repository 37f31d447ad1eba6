import { useLayoutEffect, useRef, useState } from 'react';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';

/** What scrolls away above the bar with the tabs and filters. */
export const headerHeight = 128;

/**
 * The tabs share one scroller, each with its own place in it. Above the place where the bar sticks
 * they share that, too: then the header doesn't jump.
 */
export function useFeedTabs(tags: readonly PostTagConfig_Item[], getScroller: () => HTMLElement) {
  const [tabIndex, setTabIndex] = useState(0);
  const places = useRef(new Map<number, number>());
  const tabTag = tags[tabIndex];

  // A list is made when its tab is first shown, and kept from then on.
  const [openedTagIds, setOpenedTagIds] = useState<readonly number[]>([]);
  if (tabTag && !openedTagIds.includes(tabTag.id)) setOpenedTagIds([...openedTagIds, tabTag.id]);

  useLayoutEffect(() => {
    const scroller = getScroller();
    if (scroller.scrollTop < headerHeight) return;
    scroller.scrollTop = Math.max(headerHeight, places.current.get(tabIndex) ?? 0);
  }, [tabIndex, getScroller]);

  function selectTab(index: number): void {
    if (!tags[index] || index === tabIndex) return;
    places.current.set(tabIndex, getScroller().scrollTop);
    setTabIndex(index);
  }

  return { tabIndex, tabTag, openedTagIds, selectTab };
}
