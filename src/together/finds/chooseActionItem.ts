import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import { describeFind, type Find, type TogetherMapItem } from './mapItems';

/** Within this distance, the user can meet a pet or open a chest. */
const reachMetres = 50;

export const metresTo = (item: TogetherMapItem, position: Coordinates): number =>
  distanceKm(item.position, position) * 1000;

export const isNear = (item: TogetherMapItem, position: Coordinates): boolean =>
  metresTo(item, position) < reachMetres;

interface Choice {
  /** The current choice. It stays until it is out of reach. */
  currentId: string | undefined;
  /** Finds that the user has opened or dismissed. */
  letGoIds: ReadonlySet<string>;
  position: Coordinates | undefined;
}

/** Chooses the find that the user can open now: the nearest one that isn't opened or dismissed. */
export function chooseActionItem(
  finds: readonly Find[],
  { currentId, letGoIds, position }: Choice,
): Find | undefined {
  if (!position) return undefined;
  const near = finds.filter((find) => isNear(find, position));
  const waiting = near
    .filter((find) => (!describeFind(find).isTaken || find.loot) && !letGoIds.has(find.id))
    .sort((one, other) => metresTo(one, position) - metresTo(other, position));
  return near.find(({ id }) => id === currentId) ?? waiting[0];
}
