/*
 * Compares the finds around a person with what their phone was last told and sends only the
 * differences to the topic of their workout; people without a position or a workout get nothing.
 * Chests that open in the same pass get an event with their content, after which the comparison
 * runs again. What has been sent is remembered in the caller's `knownFinds`, which this code only
 * adds to, so the caller must clear it to have everything sent again.
 */
import { describePosition } from '../map/ground.ts';
import { describeChest, describeItem, describeWildPet } from '../methods/pets.ts';
import { type Chest, listFindsNear, openChest, type WildPet } from '../rules/finds.ts';
import { positionsOf } from '../rules/positions.ts';
import type { WorldDatabase } from '../world/index.ts';
import { tellWorkout } from './events.ts';

export interface Finder {
  personId: string;
  /** The state of each find as the phone knows it, by id. */
  knownFinds: Map<string, string>;
  /** Makes a URL from the path of a picture. */
  toAddress(path: string): string;
}

/** Tells a person in a workout about pets and chests around them, and opens chests within reach. */
export function tellFinds(
  database: WorldDatabase,
  { personId, knownFinds, toAddress }: Finder,
  now = Date.now(),
): void {
  const positions = positionsOf(database);
  const place = positions.find(personId, now);
  if (!place || !positions.findWorkout(personId)) return;
  const call = { link: toAddress };

  const tellNews = () => {
    const finds = listFindsNear(database, personId, place.at, now);
    // An id that the map lacks gives undefined, which differs from both states, so a new find
    // counts as news.
    const news = finds.filter((find) => knownFinds.get(find.id) !== stateOf(find));
    for (const find of news) knownFinds.set(find.id, stateOf(find));
    const points = news.map((find) => ({
      distanceMeters: Math.round(find.metres),
      choice:
        find.kind === 'pet'
          ? { case: 'petRefreshPoint' as const, value: describeWildPet(find, call) }
          : { case: 'chest' as const, value: describeChest(find, call) },
    }));
    if (points.length > 0) {
      const value = { points, locationGcj02: describePosition(place.at) };
      tellWorkout(database, personId, { case: 'attachablePoints', value });
    }
    return finds;
  };

  for (const find of tellNews()) {
    if (find.kind !== 'chest' || !openChest(database, personId, find, now)) continue;
    const items = find.content.map(({ item, count }) => ({
      itemType: describeItem(item, call),
      number: count,
    }));
    const value = { chestId: find.id, items, locationGcj02: describePosition(find.at) };
    tellWorkout(database, personId, { case: 'openChest', value });
    // If opening has set `emptyUntil`, the chest now reads 'taken' instead of 'there', and the
    // phone must hear of that too.
    tellNews();
  }
}

const stateOf = (find: WildPet | Chest) =>
  (find.kind === 'pet' ? find.found : find.emptyUntil) ? 'taken' : 'there';
