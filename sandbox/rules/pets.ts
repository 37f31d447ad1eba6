/*
 * Reads and changes pets and their keepers, from feeding and naming to the gains from a workout.
 * Vitality and level are not kept up to date in storage: they are worked out on reading, from the
 * last meal and the total experience. Functions that change something take a read-only database,
 * finish their checks, and only then write through `writable`, so a refusal leaves the records as
 * they were. Records are replaced by changed copies, not edited in place. Failures are thrown as
 * `ApiError` with a code that callers can tell apart.
 */
import { randomUUID } from 'node:crypto';
import { countCharacters } from '#/widgets/input/fitInsertion';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import { type PetItem, petItems } from '../world/petItems.ts';
import { type Species, species } from '../world/petSpecies.ts';
import {
  fullVitality,
  hungerPeriod,
  type Keeper,
  levels,
  newKeeper,
  type Pet,
  type PetWorld,
} from '../world/pets.ts';
import type { WorkoutWorld } from '../world/workouts.ts';
import { findOpenWorkout } from './openWorkouts.ts';

/* Rules for pets and backpacks. People can only act on their own. */

export type PetDb = ReadonlyDatabase<PetWorld>;

/** Write access, for the rules in this file only. */
const writable = (db: PetDb) => db as Database<PetWorld>;

const maxNicknameLength = 6;
const experiencePerKilometre = 10;

export function findSpecies(speciesId: number): Species {
  const found = species.find(({ id }) => id === speciesId);
  if (!found) throw notFound('SPECIES_NOT_FOUND', '图鉴里没有这种幻兽');
  return found;
}

function findItem(itemId: string): PetItem {
  const item = petItems.find(({ id }) => id === itemId);
  if (!item) throw notFound('ITEM_NOT_FOUND', '没有这种物品');
  return item;
}

/** People without a record have what everybody starts with. */
export const findKeeper = ({ keepers }: PetDb, personId: string): Keeper =>
  keepers.get(personId) ?? newKeeper(personId);

export const listPets = ({ pets }: PetDb, personId: string): Pet[] =>
  pets.filter((pet) => pet.personId === personId);

/**
 * A missing pet and somebody else's pet give the same error, so the answer doesn't reveal that the
 * id exists. The optional chaining covers the missing one, as undefined never equals a person's
 * id.
 */
export function findOwnPet({ pets }: PetDb, personId: string, petId: string): Pet {
  const pet = pets.get(petId);
  if (pet?.personId !== personId) throw notFound('PET_NOT_FOUND', '没有找到这只幻兽');
  return pet;
}

/**
 * Ownership isn't checked here; `carryPet` does that before it stores the id.
 */
export const findCarriedPet = (db: PetDb, personId: string): Pet | undefined =>
  db.pets.get(findKeeper(db, personId).carriedPetId);

/** Vitality falls by one in each `hungerPeriod` after the last meal. */
export function readVitality({ vitality, fedAt }: Pick<Pet, 'vitality' | 'fedAt'>, now: number) {
  // The inner limit keeps a `fedAt` in the future from raising vitality, and rounding down means a
  // begun period costs nothing yet.
  const lost = Math.floor(Math.max(0, now - fedAt) / hungerPeriod);
  return Math.max(0, vitality - lost);
}

/** `points` is the experience since the level was reached. */
export function readLevel(experience: number): { level: number; points: number } {
  let level = 1;
  let points = experience;
  // Each entry is the cost of leaving that level. The last one is left out because there is no
  // level after it, which also keeps the index below within the list.
  for (const needed of levels.slice(0, -1)) {
    if (points < needed) break;
    points -= needed;
    level++;
  }
  // This limit only matters at the top level, where points would otherwise grow without end.
  return { level, points: Math.min(points, levels[level - 1] as number) };
}

/**
 * An unknown species throws while the record is being built, so nothing is stored. A new pet
 * starts full, with its hunger counted from `now`.
 */
export function givePet(db: PetDb, personId: string, speciesId: number, now: number): Pet {
  return writable(db).pets.put({
    id: `pet-${randomUUID()}`,
    personId,
    speciesId,
    nickname: findSpecies(speciesId).name,
    obtainedAt: now,
    experience: 0,
    meters: 0,
    vitality: fullVitality,
    fedAt: now,
    isNew: true,
  });
}

/** `items` has the count for each item id. */
export function addToBackpack(
  db: PetDb,
  personId: string,
  items: Readonly<Record<string, number>>,
): Keeper {
  return writable(db).keepers.put(packItems(findKeeper(db, personId), items));
}

/**
 * Returns a changed copy without storing it, so a caller can combine it with other changes in one
 * write. An unknown item id throws before any result exists.
 */
export function packItems(keeper: Keeper, items: Readonly<Record<string, number>>): Keeper {
  const backpack = { ...keeper.backpack };
  for (const [itemId, count] of Object.entries(items)) {
    backpack[findItem(itemId).id] = (backpack[itemId] ?? 0) + count;
  }
  return { ...keeper, backpack };
}

export function feedPet(
  db: PetDb,
  { personId, petId, itemId }: { personId: string; petId: string; itemId: string },
  now: number,
): Pet {
  const pet = findOwnPet(db, personId, petId);
  const { name, food } = findItem(itemId);
  if (!food) throw invalid('NOT_FOOD', `${name}可不能吃`);
  const keeper = findKeeper(db, personId);
  const count = keeper.backpack[itemId] ?? 0;
  if (count < 1) throw refuse('NO_FOOD_LEFT', `背包里没有${name}了`);
  // This must be the present value, not the stored one: a pet stored at 5 but unfed for three
  // periods is at 2 and may eat.
  const vitality = readVitality(pet, now);
  if (vitality >= fullVitality) throw refuse('PET_FULL', 'ta已经活力满满咯~');

  const { keepers, pets } = writable(db);
  keepers.put({ ...keeper, backpack: { ...keeper.backpack, [itemId]: count - 1 } });
  // Vitality and `fedAt` have to change together. With the old `fedAt`, the periods already taken
  // off would be taken off again at the next reading.
  return pets.put({
    ...pet,
    vitality: Math.min(fullVitality, vitality + food.restores),
    fedAt: now,
  });
}

export function renamePet(db: PetDb, personId: string, petId: string, nickname: string): Pet {
  const pet = findOwnPet(db, personId, petId);
  const name = nickname.trim();
  if (!name) throw invalid('NICKNAME_MISSING', '给它起个名字吧');
  if (countCharacters(name) > maxNicknameLength) {
    throw invalid('NICKNAME_TOO_LONG', `昵称最多${maxNicknameLength}个字`);
  }
  return writable(db).pets.put({ ...pet, nickname: name });
}

export function markPetAsSeen(db: PetDb, personId: string, petId: string): Pet {
  const pet = findOwnPet(db, personId, petId);
  // Only the first call writes; later ones return the pet unchanged.
  return pet.isNew ? writable(db).pets.put({ ...pet, isNew: false }) : pet;
}

/** An empty `petId` means no pet. Throws during a workout. */
export function carryPet(
  db: PetDb & ReadonlyDatabase<Pick<WorkoutWorld, 'openWorkouts'>>,
  personId: string,
  petId: string,
): Pet | undefined {
  const pet = petId ? findOwnPet(db, personId, petId) : undefined;
  // `trainCarriedPet` rewards the pet carried when the workout arrives, so a change midway would
  // credit a different one.
  if (findOpenWorkout(db, personId)) {
    throw new ApiError(412, 'WORKOUT_OPEN', '上次运动还没有结束，结束后才能更换携带的幻兽');
  }
  writable(db).keepers.put({ ...findKeeper(db, personId), carriedPetId: petId });
  return pet;
}

/**
 * Rounds up, so any distance above zero earns at least one point: 1 metre gives 1, and 1250 metres
 * give 13.
 */
export const countExperience = (meters: number): number =>
  Math.ceil((meters / 1000) * experiencePerKilometre);

/**
 * Phones don't say which pet came along: it is the one that is carried when the workout arrives. `company` is the
 * number of pets met on the way. Each adds one vitality.
 */
export function trainCarriedPet(
  db: PetDb,
  { personId, meters, company }: { personId: string; meters: number; company: number },
  now: number,
): { petExperience: number; petVitality: number } {
  const pet = findCarriedPet(db, personId);
  if (!pet) return { petExperience: 0, petVitality: 0 };
  const petExperience = countExperience(meters);
  const vitality = readVitality(pet, now);
  // Holds what is really added, not the number met: at vitality 3, meeting four pets adds 2.
  const petVitality = Math.min(company, fullVitality - vitality);
  // When nothing is added, vitality and `fedAt` stay as stored, so a walk alone doesn't restart
  // the hunger period. Experience and metres grow either way.
  writable(db).pets.put({
    ...pet,
    ...(petVitality > 0 && { vitality: vitality + petVitality, fedAt: now }),
    experience: pet.experience + petExperience,
    meters: pet.meters + meters,
  });
  return { petExperience, petVitality };
}

export function forgetKeeper(db: PetDb, personId: string): void {
  // Removes pets, visits and the keeper record, but not coin orders or workouts. Afterwards
  // `findKeeper` returns a new keeper for this person.
  const { keepers, pets, spotVisits } = writable(db);
  for (const { id } of listPets(db, personId)) pets.remove(id);
  for (const { id } of spotVisits.filter((visit) => visit.personId === personId)) {
    spotVisits.remove(id);
  }
  keepers.remove(personId);
}

/**
 * 400 is for input that can't be accepted, 409 for a request that the present state rules out,
 * such as feeding a full pet.
 */
const invalid = (code: string, message: string) => new ApiError(400, code, message);
const refuse = (code: string, message: string) => new ApiError(409, code, message);
const notFound = (code: string, message: string) => new ApiError(404, code, message);
