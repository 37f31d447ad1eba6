import { useCallback, useState, useSyncExternalStore } from 'react';
import { isTranslucent, navigation, type Page } from './navigator';
import { PageFrame } from './PageFrame';

/** One page may still be seen for a moment after it has left the stack. */
interface Transition {
  pages: readonly Page[];
  entering?: Page;
  leaving?: Page;
}

/** Draws the stack. Covered pages stay mounted, so that they keep their state and their scroll. */
export function PageStack() {
  const pages = useSyncExternalStore(navigation.subscribe, navigation.getPages);
  const [transition, setTransition] = useState<Transition>({ pages });
  if (transition.pages !== pages) setTransition(continueTransition(transition, pages));

  const endMotion = useCallback(() => {
    setTransition((current) => ({ pages: current.pages }));
  }, []);

  const { entering, leaving } = transition;
  const top = pages.at(-1);
  const lowestVisible = findLowestVisible(pages, entering);
  const lowestUncovered = findLowestVisible(pages);
  const frames = pages.map((page, index) => (
    <PageFrame
      key={page.id}
      page={page}
      isTop={page === top}
      isVisible={index >= lowestVisible}
      isCovered={index < lowestUncovered}
      motion={page.id === entering?.id ? 'entering' : undefined}
      onMotionEnd={endMotion}
    />
  ));
  if (leaving) {
    // A replaced page waits beneath the new one; a closed page leaves above the uncovered one.
    const frame = (
      <PageFrame
        key={leaving.id}
        page={leaving}
        isTop={false}
        isVisible
        isCovered={false}
        motion={entering ? undefined : 'leaving'}
        onMotionEnd={endMotion}
      />
    );
    frames.splice(entering ? -1 : frames.length, 0, frame);
  }
  return frames;
}

function continueTransition(current: Transition, pages: readonly Page[]): Transition {
  const before = current.pages.at(-1);
  const top = pages.at(-1);
  if (!before || !top) return { pages };
  if (before.id === top.id) return { ...current, pages };

  const isStanding = (page: Page, list: readonly Page[]) => list.some(({ id }) => id === page.id);
  if (isStanding(before, pages)) return { pages, entering: top };
  if (isStanding(top, current.pages)) return { pages, leaving: before };
  return { pages, entering: top, leaving: before };
}

/** Pages are seen through translucent ones and through one that is still on its way. */
function findLowestVisible(pages: readonly Page[], entering?: Page): number {
  let index = pages.length - 1;
  while (index > 0) {
    const page = pages[index];
    if (page && !isTranslucent(page.route) && page.id !== entering?.id) break;
    index -= 1;
  }
  return index;
}
