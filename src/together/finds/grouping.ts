import type { ScreenPoint } from '#/platform/map/mapEngine';
import { gatherMarkers } from '#/widgets/map/gatherMarkers';
import type { TogetherMapItem } from './mapItems';

/** An item with the position of its marker on the screen. */
export interface PlacedItem {
  id: string;
  kind: TogetherMapItem['kind'];
  width: number;
  height: number;
  offset: ScreenPoint;
}

/** The ids of all members, by the id of the item that represents the group. */
export type ItemGroups = ReadonlyMap<string, ReadonlySet<string>>;

/**
 * Zooming out only merges groups, and zooming in only splits them, so that no marker flickers. "refresh" groups all
 * items again.
 */
export type MapItemRegroupReason = 'zoomIn' | 'zoomOut' | 'refresh';

/** From this zoom on, nothing is grouped. */
const nearestZoom = 19;

export function mapItemsOverlap(one: PlacedItem, other: PlacedItem): boolean {
  if (one.kind !== other.kind) return false;
  const [a, b] = [findBox(one), findBox(other)];
  return a.right > b.left && b.right > a.left && a.bottom > b.top && b.bottom > a.top;
}

/** Pets and chests need free space of half their size on each side. */
function findBox({ kind, width, height, offset: { x, y } }: PlacedItem) {
  const middle = kind === 'post' ? y : y - height / 2;
  const [across, along] = kind === 'post' ? [width / 2, height / 2] : [width, height];
  return { left: x - across, right: x + across, top: middle - along, bottom: middle + along };
}

/** Routes and people on the map, in pixels of the screen. */
export interface Sights {
  lines: readonly (readonly ScreenPoint[])[];
  faces: readonly ScreenPoint[];
}

/** The edges of a campaign's card, relative to its position. Below the card, there is only a dot. */
const cardFrame = { left: -70, right: 70, top: -66, bottom: -20 };
const faceRadius = 23;

/** Returns true if the card of a campaign covers a route or a face. Then only its dot is shown. */
export function hidesSights({ offset: { x, y } }: PlacedItem, { lines, faces }: Sights): boolean {
  const left = x + cardFrame.left;
  const right = x + cardFrame.right;
  const top = y + cardFrame.top;
  const bottom = y + cardFrame.bottom;
  const liesOver = (from: ScreenPoint, to: ScreenPoint) => {
    if (Math.max(from.x, to.x) < left || Math.min(from.x, to.x) > right) return false;
    if (Math.max(from.y, to.y) < top || Math.min(from.y, to.y) > bottom) return false;
    // If all corners are on the same side of the line, it doesn't cross the card.
    const findSide = (cornerX: number, cornerY: number) =>
      Math.sign((to.x - from.x) * (cornerY - from.y) - (to.y - from.y) * (cornerX - from.x));
    const sides = [
      findSide(left, top),
      findSide(right, top),
      findSide(left, bottom),
      findSide(right, bottom),
    ];
    return !sides.every((side) => side === 1) && !sides.every((side) => side === -1);
  };
  return (
    lines.some((line) => line.some((point, index) => liesOver(line[index - 1] ?? point, point))) ||
    faces.some(
      (face) =>
        face.x + faceRadius > left &&
        face.x - faceRadius < right &&
        face.y + faceRadius > top &&
        face.y - faceRadius < bottom,
    )
  );
}

interface RegroupOptions {
  items: readonly PlacedItem[];
  groups: ItemGroups;
  zoom: number;
  /** The item that the user walks to. It is never grouped. */
  standAloneId?: string | undefined;
}

export function reclusterMapItems(
  { items, groups, zoom, standAloneId }: RegroupOptions,
  reason: MapItemRegroupReason,
): ItemGroups {
  if (zoom >= nearestZoom) return new Map(items.map(({ id }) => [id, new Set([id])]));
  const gather = (candidates: readonly PlacedItem[], seeds?: readonly PlacedItem[]) => {
    const covers = (host: PlacedItem, item: PlacedItem) =>
      host.id !== standAloneId && item.id !== standAloneId && mapItemsOverlap(host, item);
    const gathered = gatherMarkers(candidates, covers, seeds);
    return new Map(gathered.map((group) => [group[0].id, new Set(group.map(({ id }) => id))]));
  };
  if (reason === 'refresh') return gather(items);
  const representatives = items.filter(({ id }) => groups.has(id));
  if (reason === 'zoomIn') return gather(items, representatives);
  const merged = gather(representatives);
  for (const group of merged.values()) {
    for (const id of [...group]) for (const member of groups.get(id) ?? []) group.add(member);
  }
  return merged;
}
