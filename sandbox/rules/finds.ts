import { ApiError } from '../call.ts';
import type { Position } from '../map/ground.ts';
import { listSpotsNear, type Spot } from '../map/spots.ts';
import { seededRandom } from '../random.ts';
import type { Database } from '../records.ts';
import { type PetItem, petItems, rope } from '../world/petItems.ts';
import { type Species, species } from '../world/petSpecies.ts';
import type { Pet, PetWorld } from '../world/pets.ts';
import { hours } from '../world/time.ts';
import { addToBackpack, givePet, type PetDb } from './pets.ts';

/*
 * Pets and chests that people find on their way. Everybody finds the same ones at the same spots: if one person takes
 * something, it is still there for the others.
 */

/** Max distance to take a pet or to open a chest, in metres. */
export const attachableDistance = 50;
/** In metres. The phone and the server measure a little differently. */
const tolerance = 5;
/** Phones learn of pets and chests within this distance. */
const maxNoticeMetres = 250;
/** After this time there is a new pet, and a chest is full again. */
const refillPeriod = hours(4);
/** A pet that was found can be seen at its spot for this long. */
const foundPetPeriod = hours(1 / 6);

const foods = petItems.filter(({ food }) => food);

interface Find {
  id: string;
  at: Position;
  metres: number;
}

export interface WildPet extends Find {
  kind: 'pet';
  /** One of these appears when the pet is found. */
  possible: readonly Species[];
  /** Set after the pet was found, while it can still be seen. */
  found?: { species: Species; until: number };
}

export interface Chest extends Find {
  kind: 'chest';
  content: readonly { item: PetItem; count: number }[];
  emptyUntil?: number;
}

/** Nearest first. */
export const listFindsNear = (
  db: PetDb,
  personId: string,
  at: Position,
  now: number,
): (WildPet | Chest)[] =>
  listSpotsNear(at, maxNoticeMetres).flatMap((spot) => lookAt(spot, db, personId, now) ?? []);

function lookAt(
  { id, at, metres }: Spot,
  db: PetDb,
  personId: string,
  now: number,
): WildPet | Chest | undefined {
  const random = seededRandom(`find ${id}`);
  const visit = db.spotVisits.get(visitId(personId, id));
  const refillsAt = (visit?.time ?? 0) + refillPeriod;
  const isEmpty = refillsAt > now;
  if (random.chance(0.3)) {
    const items = random.sample(foods, random.integer(1, 3));
    if (random.chance(0.3)) items.push(rope);
    const content = items.map((item) => ({ item, count: random.integer(1, 5 - item.rarity) }));
    const chest = { id, at, metres, kind: 'chest' as const, content };
    return isEmpty ? { ...chest, emptyUntil: refillsAt } : chest;
  }
  const possible = random.sample(species, 2);
  const pet = { id, at, metres, kind: 'pet' as const, possible };
  if (!visit || !isEmpty) return pet;
  const found = species.find((one) => one.id === visit.speciesId);
  const until = visit.time + foundPetPeriod;
  return found && until > now ? { ...pet, found: { species: found, until } } : undefined;
}

/** Gives the pet that is found there to the person. */
export function revealPet(
  db: PetDb,
  personId: string,
  spotId: string,
  at: Position | undefined,
  now: number,
): { find: WildPet; pet?: Pet } {
  const find = at && listFindsNear(db, personId, at, now).find(({ id }) => id === spotId);
  if (find?.kind !== 'pet') throw new ApiError(404, 'PET_GONE', '它已经不在这里了');
  if (find.metres > attachableDistance + tolerance) {
    throw new ApiError(409, 'PET_TOO_FAR', '离它还有点远，再走近一些吧');
  }
  if (find.found) return { find };
  // Rare species appear less often.
  const candidates = find.possible.flatMap((one) => Array<Species>(4 - one.rarity).fill(one));
  const { id: speciesId } = seededRandom(`${spotId} ${now}`).pick(candidates);
  noteVisit(db, { personId, spotId, speciesId }, now);
  const pet = givePet(db, personId, speciesId, now);
  return { ...revealPet(db, personId, spotId, at, now), pet };
}

/** Moves the content to the backpack. Returns false when the chest is too far away or empty. */
export function openChest(
  db: PetDb,
  personId: string,
  { id, metres, content, emptyUntil }: Chest,
  now: number,
): boolean {
  if (emptyUntil || metres > attachableDistance) return false;
  noteVisit(db, { personId, spotId: id, speciesId: 0 }, now);
  const counts = content.map(({ item, count }) => [item.id, count]);
  addToBackpack(db, personId, Object.fromEntries(counts));
  return true;
}

const visitId = (personId: string, spotId: string) => `${personId} ${spotId}`;

function noteVisit(
  db: PetDb,
  visit: { personId: string; spotId: string; speciesId: number },
  time: number,
): void {
  const { spotVisits } = db as Database<PetWorld>;
  spotVisits.put({ ...visit, id: visitId(visit.personId, visit.spotId), time });
}
