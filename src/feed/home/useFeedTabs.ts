import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';

/** The height of the part that scrolls away above the filter bar, in points. */
export const headerHeight = 128;

/**
 * All tabs share one scroller, but each keeps its own scroll position. While the header is visible, they share the
 * position, so that the header doesn't jump.
 */
export function useFeedTabs(
  tags: readonly PostTagConfig_Item[],
  scroller: RefObject<HTMLElement | null>,
) {
  const [chosenIndex, setTabIndex] = useState(0);
  // The tab may have been removed from the configuration meanwhile.
  const tabIndex = tags[chosenIndex] ? chosenIndex : 0;
  const places = useRef(new Map<number, number>());
  const tabTag = tags[tabIndex];

  // A tab's list is created when the tab is first opened, and kept after that.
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
