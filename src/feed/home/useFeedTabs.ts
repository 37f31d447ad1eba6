import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';

/** What scrolls away above the bar with the tabs and filters. */
export const headerHeight = 128;

/**
 * The tabs share one scroller, each with its own place in it. Above the place where the bar sticks
 * they share that, too: then the header doesn't jump.
 */
export function useFeedTabs(
  tags: readonly PostTagConfig_Item[],
  scroller: RefObject<HTMLElement | null>,
) {
  const [chosenIndex, setTabIndex] = useState(0);
  // The operators may have taken the tab away meanwhile.
  const tabIndex = tags[chosenIndex] ? chosenIndex : 0;
  const places = useRef(new Map<number, number>());
  const tabTag = tags[tabIndex];

  // A list is made when its tab is first shown, and kept from then on.
  const [openedTagIds, setOpenedTagIds] = useState<readonly number[]>([]);
  if (tabTag && !openedTagIds.includes(tabTag.id)) setOpenedTagIds([...openedTagIds, tabTag.id]);

  useLayoutEffect(() => {
    const { current } = scroller;
    if (!current || current.scrollTop < headerHeight) return;
    current.scrollTop = Math.max(headerHeight, places.current.get(tabIndex) ?? 0);
  }, [tabIndex, scroller]);

  function selectTab(index: number): void {
    if (!tags[index] || index === tabIndex) return;
    places.current.set(tabIndex, scroller.current?.scrollTop ?? 0);
    setTabIndex(index);
  }

  return { tabIndex, tabTag, openedTagIds, selectTab };
}
