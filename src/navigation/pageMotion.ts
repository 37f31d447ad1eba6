import type { Page } from './navigator';
import { isTranslucent, type PageMotion } from './routeDef';

/** A rendered page. It stays visible for a moment after it has left the stack. */
export interface DrawnPage {
  page: Page;
  /** A replaced page stays in place until the new page has covered it. */
  motion?: 'entering' | 'leaving' | 'replaced';
}

export function getPageMotion({ route }: Page): PageMotion {
  return route?.motion ?? (isTranslucent(route) ? 'fade' : 'page');
}

/** Updates the rendered pages for a new stack. Running transitions continue from where they are. */
export function continueMotion(
  drawn: readonly DrawnPage[],
  pages: readonly Page[],
): readonly DrawnPage[] {
  const top = pages.at(-1);
  const before = drawn.findLast(isStanding)?.page;
  if (!top || !before) return pages.map((page) => ({ page }));

  const standing = new Map(pages.map((page) => [page.id, page]));
  const isOpening = !drawn.some((one) => isStanding(one) && one.page.id === top.id);
  // The first page after the launch screen appears without a transition.
  const isStill =
    getPageMotion(top) === 'none' || (!standing.has(before.id) && getPageMotion(before) === 'none');
  const lowestVisible = findLowestVisible(drawn);

  const kept = drawn.flatMap((one, index): DrawnPage[] => {
    const page = standing.get(one.page.id);
    if (page && isStanding(one)) return [{ ...one, page }];
    if (page) return [{ page, motion: 'entering' }];
    if (!isStanding(one)) return [one];
    if (index < lowestVisible || isStill || getPageMotion(one.page) === 'none') return [];
    const isBeneath = isOpening && getPageMotion(top) === 'page';
    return [{ page: one.page, motion: isBeneath ? 'replaced' : 'leaving' }];
  });
  const known = new Set(drawn.map(({ page }) => page.id));
  const added = pages
    .filter(({ id }) => !known.has(id))
    .map((page): DrawnPage => (page === top && !isStill ? { page, motion: 'entering' } : { page }));
  const scene = [...kept, ...added];
  // If the user goes back before the new page has covered the replaced one, the replaced one goes, too.
  const newest = scene.findLastIndex(({ motion }) => motion === 'entering');
  return scene.filter(({ motion }, index) => motion !== 'replaced' || index < newest);
}

/** Removes the page if it was leaving. If it was entering, removes the replaced pages that it now covers. */
export function endMotion(drawn: readonly DrawnPage[], pageId: number): readonly DrawnPage[] {
  const index = drawn.findIndex(({ page }) => page.id === pageId);
  const ended = drawn[index];
  if (ended?.motion === 'leaving') return drawn.filter((one) => one !== ended);
  if (ended?.motion !== 'entering') return drawn;
  return drawn.flatMap((one, place) => {
    if (one === ended) return [{ page: one.page }];
    return one.motion === 'replaced' && place < index ? [] : [one];
  });
}

/** Pages beneath translucent or moving pages are visible. */
export function findLowestVisible(drawn: readonly DrawnPage[]): number {
  const isCovering = ({ page, motion }: DrawnPage) =>
    !isTranslucent(page.route) && motion !== 'entering' && motion !== 'leaving';
  return Math.max(0, drawn.findLastIndex(isCovering));
}

function isStanding({ motion }: DrawnPage): boolean {
  return motion === undefined || motion === 'entering';
}
