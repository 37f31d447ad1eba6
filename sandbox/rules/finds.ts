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
 * What people come upon on their way. All of them find the same things at the same spots, and nobody
 * takes anything from another.
 */

/** How near one must be to a pet or a chest, in metres. */
export const attachableDistance = 50;
/** Both sides measure a little differently. */
const tolerance = 5;
/** From there a phone knows that something is there. */
const farthestNotice = 250;
/** After that another pet has come, and a chest is full again. */
const refillPeriod = hours(4);
/** So long a pet that was found still waves from its spot. */
const farewell = hours(1 / 6);

const foods = petItems.filter(({ food }) => food);

interface Find {
  id: string;
  at: Position;
  metres: number;
}

export interface WildPet extends Find {
  kind: 'pet';
  /** Who may hide there. */
  possible: readonly Species[];
  /** Who it was, and how long it is still to be seen. */
  found?: { species: Species; until: number };
}

export interface Chest extends Find {
  kind: 'chest';
  /** How many of each. */
  content: readonly { item: PetItem; count: number }[];
  emptyUntil?: number;
}

/** The nearest come first. */
export const listFindsNear = (
  db: PetDb,
  personId: string,
  at: Position,
  now: number,
): (WildPet | Chest)[] =>
  listSpotsNear(at, farthestNotice).flatMap((spot) => lookAt(spot, db, personId, now) ?? []);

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
  const until = visit.time + farewell;
  return found && until > now ? { ...pet, found: { species: found, until } } : undefined;
}

/** Whoever finds a pet takes it home. */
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
  // The rarer one shows itself more seldom.
  const candidates = find.possible.flatMap((one) => Array<Species>(4 - one.rarity).fill(one));
  const { id: speciesId } = seededRandom(`${spotId} ${now}`).pick(candidates);
  noteVisit(db, { personId, spotId, speciesId }, now);
  const pet = givePet(db, personId, speciesId, now);
  return { ...revealPet(db, personId, spotId, at, now), pet };
}

/** What is in it goes to the backpack. Nothing happens to one that is too far or empty. */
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
