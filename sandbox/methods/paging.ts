import { ApiError } from '../call.ts';

interface Listed {
  id: string;
}

/** The sort key of an item. The first number counts most, and smaller ones come first. */
type PositionOf<T> = (item: T) => readonly number[];

/** The sort key plus the item's id, since several items may have the same key. */
type Place = readonly (number | string)[];

function comparePlaces(first: Place, second: Place): number {
  for (const [index, value] of first.entries()) {
    const other = second[index] ?? '';
    if (value !== other) return value < other ? -1 : 1;
  }
  return 0;
}

const placeOf = <T extends Listed>(item: T, positionOf: PositionOf<T>): Place => [
  ...positionOf(item),
  item.id,
];

export function sortByPosition<T extends Listed>(
  items: readonly T[],
  positionOf: PositionOf<T>,
): T[] {
  return items
    .map((item) => ({ item, place: placeOf(item, positionOf) }))
    .sort((first, second) => comparePlaces(first.place, second.place))
    .map(({ item }) => item);
}

/**
 * One page of a list. The cursor is the place of the page's last item, and empty on the last page. So no item is
 * skipped or repeated when others come or go between two pages.
 */
export function pageOf<T extends Listed>(
  items: readonly T[],
  pagination: { cursor: string; limit: number } | undefined,
  positionOf: PositionOf<T>,
): { page: T[]; nextCursor: string } {
  const last = pagination?.cursor ? readCursor(pagination.cursor) : undefined;
  const rest = sortByPosition(items, positionOf).filter(
    (item) => !last || comparePlaces(placeOf(item, positionOf), last) > 0,
  );
  const page = rest.slice(0, Math.min(Math.max(pagination?.limit || 20, 1), 100));
  const lastShown = page.at(-1);
  const hasMore = lastShown && page.length < rest.length;
  return { page, nextCursor: hasMore ? JSON.stringify(placeOf(lastShown, positionOf)) : '' };
}

function readCursor(cursor: string): Place {
  try {
    const place: unknown = JSON.parse(cursor);
    if (Array.isArray(place)) return place;
  } catch {
    // Handled by the throw below.
  }
  throw new ApiError(400, 'BAD_CURSOR', '列表位置无效，请刷新重试');
}
