/*
 * Draws the stack of `navigation` as frames, including their motion. A new `pages` array goes
 * through `continueMotion` into the scene; when a frame reports its end, `endMotion` updates the
 * scene, which is then drawn again.
 */
import { useCallback, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { navigation, type Page } from './navigator';
import { PageFrame } from './PageFrame';
import { continueMotion, type DrawnPage, endMotion, findLowestVisible } from './pageMotion';

interface Scene {
  pages: readonly Page[];
  drawn: readonly DrawnPage[];
}

/** Renders the stack. Covered pages stay mounted, so that they keep their state and scroll position. */
export function PageStack() {
  const pages = useSyncExternalStore(navigation.subscribe, navigation.getPages);
  const [scene, setScene] = useState<Scene>(() => ({ pages, drawn: continueMotion([], pages) }));
  let { drawn } = scene;
  // Setting state while rendering makes React render again before the outdated scene is shown.
  // Comparing the arrays ends the loop.
  if (scene.pages !== pages) {
    drawn = continueMotion(drawn, pages);
    setScene({ pages, drawn });
  }

  useLayoutEffect(() => {
    if (pages === navigation.getPages() && navigation.isAnimated) skipMotion();
  }, [pages]);

  const handleMotionEnd = useCallback((pageId: number) => {
    setScene((current) => ({ ...current, drawn: endMotion(current.drawn, pageId) }));
  }, []);

  const top = pages.at(-1);
  const lowestVisible = findLowestVisible(drawn);
  // Computed from the stack without its motion, so a page already counts as covered while the one
  // above is moving in.
  const covering = pages[findLowestVisible(pages.map((page) => ({ page })))];
  const firstUncovered = drawn.findIndex(({ page }) => page === covering);
  return drawn.map(({ page, motion }, index) => (
    <PageFrame
      key={page.id}
      page={page}
      isTop={page === top}
      isVisible={index >= lowestVisible}
      isCovered={index < firstUncovered}
      motion={motion}
      onMotionEnd={handleMotionEnd}
    />
  ));
}

function skipMotion(): void {
  for (const motion of document.getAnimations()) {
    if (motion instanceof CSSTransition) motion.finish();
  }
}
