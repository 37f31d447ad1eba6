import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import { describeFind, type Find, type TogetherMapItem } from './mapItems';

/** Whoever is nearer can meet a pet or look into a chest. */
const reachMetres = 50;

export const metresTo = (item: TogetherMapItem, position: Coordinates): number =>
  distanceKm(item.position, position) * 1000;

export const isNear = (item: TogetherMapItem, position: Coordinates): boolean =>
  metresTo(item, position) < reachMetres;

interface Choice {
  /** The one that is offered already stays until it is out of reach. */
  currentId: string | undefined;
  /** The person has had them, or doesn't want them. */
  letGoIds: ReadonlySet<string>;
  /** Without it nothing is near. */
  position: Coordinates | undefined;
}

/** What the person can do something with where they are: the nearest of those that wait for them. */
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
