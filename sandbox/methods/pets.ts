/*
 * Serves a person's pets, their backpack and the catalogue of species, and builds the messages for
 * pets, items, wild pets and chests. The rules for finding, carrying and feeding are in other
 * modules: a method passes them the caller's id and describes what they return. The describing
 * functions are exported as well and mostly need just `link`, which turns picture paths into URLs.
 * Nested messages are built from the same functions, so a species or a food looks alike wherever
 * it appears.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type ChestSchema,
  type ConfigSchema,
  type ItemTypeSchema,
  Obtain,
  type PetRefreshPointSchema,
  type PetSchema,
  PetService,
  type PetSpeciesSchema,
} from '#/proto/gen/pet_pb';
import type { Call } from '../call.ts';
import { tellWorkout } from '../live/events.ts';
import { describePosition } from '../map/ground.ts';
import { petPictures } from '../pictures/pets/index.ts';
import { implement } from '../rpc.ts';
import { attachableDistance, type Chest, revealPet, type WildPet } from '../rules/finds.ts';
import {
  carryPet,
  feedPet,
  findCarriedPet,
  findKeeper,
  findOwnPet,
  findSpecies,
  listPets,
  markPetAsSeen,
  readLevel,
  readVitality,
  renamePet,
} from '../rules/pets.ts';
import { type PetItem, petItems, rope } from '../world/petItems.ts';
import { elements, type Species, species } from '../world/petSpecies.ts';
import { levels, type Pet } from '../world/pets.ts';
import { toTimestamp } from '../world/time.ts';
import { pageOf } from './paging.ts';
import { toPosition } from './routes.ts';

/** Makes URLs from the paths of pictures. */
type Linker = Pick<Call, 'link'>;

export const petMethods = implement(PetService, {
  /** Also adds the found pet to the person's pets. */
  revealPetRefreshPoint({ petRefreshPointId, locationWgs84 }, call) {
    const { database, person } = call;
    const at = toPosition(locationWgs84);
    const { find, pet } = revealPet(database, person.id, petRefreshPointId, at, Date.now());
    // Without a pet, no event is sent to the workout and the answer has just the refresh point.
    if (pet) {
      const value = { pet: describePet(pet, call), locationGcj02: describePosition(find.at) };
      tellWorkout(database, person.id, { case: 'capturePet', value });
    }
    return { petRefreshPoint: describeWildPet(find, call) };
  },

  // The latest pet comes first: the time is negated because `pageOf` sorts ascending.
  listMyPets({ pagination }, call) {
    const { page, nextCursor } = pageOf(
      listPets(call.database, call.person.id),
      pagination,
      ({ obtainedAt }) => [-obtainedAt],
    );
    return { pets: page.map((pet) => describePet(pet, call)), nextCursor };
  },

  listBackpackItems(_, call) {
    const { backpack } = findKeeper(call.database, call.person.id);
    return {
      items: petItems.flatMap((item) => {
        // The loop runs over the catalogue, not the backpack, so items keep the catalogue's order.
        // An item that is missing or used up gives an empty array, which `flatMap` drops.
        const number = backpack[item.id] ?? 0;
        return number > 0 ? [{ itemType: describeItem(item, call), number }] : [];
      }),
    };
  },

  listPetCompendium(_, call) {
    const owned = listPets(call.database, call.person.id).map(({ speciesId }) => speciesId);
    // Filtering the species instead of the owned pets counts each species once and keeps the
    // catalogue's order. Three pets of two species give a count of 2.
    const collected = species.map(({ id }) => id).filter((id) => owned.includes(id));
    return {
      petSpecies: species.map((one) => describeSpecies(one, call)),
      collectedPetSpeciesIds: collected,
      collectedPetSpeciesCount: collected.length,
      totalPetSpeciesCount: species.length,
    };
  },

  getEquippedPet(_, call) {
    const pet = findCarriedPet(call.database, call.person.id);
    return { pet: pet && describePet(pet, call) };
  },

  updateEquippedPet({ petId }, call) {
    // The result may be empty, in which case `petEquipped` stays unset instead of being described.
    const pet = carryPet(call.database, call.person.id, petId);
    return { petEquipped: pet && describePet(pet, call) };
  },

  feedPet({ petId, itemTypeId }, call) {
    const meal = { personId: call.person.id, petId, itemId: itemTypeId };
    // The inner `feedPet` is the imported rule. A method in an object literal creates no variable
    // of its own name, so this doesn't call itself.
    return { pet: describePet(feedPet(call.database, meal, Date.now()), call) };
  },

  updatePet({ petId, nickname, markAsOld }, call) {
    const { database, person } = call;
    // Both changes are optional and independent. An empty nickname leaves the name as it is, so a
    // name can't be cleared here.
    if (nickname) renamePet(database, person.id, petId, nickname);
    if (markAsOld) markPetAsSeen(database, person.id, petId);
    // Looked up after the changes, so that the answer includes them.
    return { pet: describePet(findOwnPet(database, person.id, petId), call) };
  },
});

/**
 * The `key` of an element serves for its icon path and isn't sent. Levels count from 1 while the
 * array counts from 0, so `levels[0]` is the experience needed to leave level 1. Items without
 * food give undefined in `describeFoodType` and are dropped through `?? []`.
 */
export function describePetConfig(call: Call): MessageInitShape<typeof ConfigSchema> {
  return {
    elements: elements.map(({ key, ...element }) => ({
      ...element,
      iconUrl: call.link(`/pictures/element/${key}.svg`),
    })),
    allLevels: levels.map((expToNextLevel, index) => ({ currentLevel: index + 1, expToNextLevel })),
    itemTypes: petItems.map((item) => describeItem(item, call)),
    foodTypes: petItems.flatMap((item) => describeFoodType(item, call) ?? []),
    captureTypes: [describeRope(call)],
    attachableDistanceMeters: attachableDistance,
  };
}

/**
 * Before the pet is revealed, the message lists the possible species and marks those of rarity 3
 * as rare. Afterwards it names the one found and the time at which it disappears.
 */
export const describeWildPet = (
  { id, at, possible, found }: WildPet,
  call: Linker,
): MessageInitShape<typeof PetRefreshPointSchema> => ({
  id,
  locationGcj02: describePosition(at),
  choice: found
    ? {
        case: 'revealed',
        value: {
          petSpecies: describeSpecies(found.species, call),
          disappearTime: toTimestamp(found.until),
        },
      }
    : {
        case: 'unrevealed',
        value: {
          petPossibilities: possible.map((one) => ({
            petSpecies: describeSpecies(one, call),
            isRare: one.rarity === 3,
          })),
        },
      },
});

/**
 * A chest with an `emptyUntil` time is reported as not available until then. The possibilities
 * name the items it can hold by id; their details come with the pet config.
 */
export const describeChest = (
  { id, at, content, emptyUntil }: Chest,
  call: Linker,
): MessageInitShape<typeof ChestSchema> => ({
  id,
  assets: { pictureOnMap: call.link(chestPictures.full) },
  locationGcj02: describePosition(at),
  possibilities: content.map(({ item }) => ({ itemTypeId: item.id })),
  choice: emptyUntil
    ? { case: 'notAvailable', value: { nextAvailableTime: toTimestamp(emptyUntil) } }
    : { case: 'available', value: {} },
});

/**
 * Also used by `describeItem`, for the trees with and without fruit. The functions read it when
 * they are called, so it may stand below `describeChest`.
 */
const chestPictures = { full: '/pictures/chest/available.svg', empty: '/pictures/chest/empty.svg' };

/**
 * Level and points are derived from the stored experience, and vitality is worked out for the
 * current moment, so neither is a stored field that could go stale.
 */
export function describePet(pet: Pet, call: Linker): MessageInitShape<typeof PetSchema> {
  const { level, points } = readLevel(pet.experience);
  return {
    id: pet.id,
    species: describeSpecies(findSpecies(pet.speciesId), call),
    nickname: pet.nickname,
    obtainTime: toTimestamp(pet.obtainedAt),
    level,
    experiencePoint: points,
    vitality: readVitality(pet, Date.now()),
    accumulatedTotalDistanceMeters: pet.meters,
    isNew: pet.isNew,
  };
}

/**
 * `key` is taken out because it only serves for the picture paths. All fields left in `rest` go
 * straight into the message, so a field added to `Species` ends up there too.
 */
export function describeSpecies(
  { key, favoriteFoods, ...rest }: Species,
  call: Linker,
): MessageInitShape<typeof PetSpeciesSchema> {
  return { ...rest, favoriteFoodTypeIds: [...favoriteFoods], assets: listPictures(key, call) };
}

/** Pictures for long lists, which show dozens of them: SVG drawings would slow down scrolling. */
const photos = /^portrait|^largeSilhouette/;

const listPictures = (key: string, call: Linker) =>
  Object.fromEntries(
    petPictures.map((picture) => {
      // Names that begin with `portrait` or `largeSilhouette` get `webp`, others `svg`: for the
      // key `k`, `portrait` gives `/pictures/pet/k-portrait.webp`. The pattern has no `g` flag, so
      // `test` keeps no state between calls.
      const form = photos.test(picture) ? 'webp' : 'svg';
      return [picture, call.link(`/pictures/pet/${key}-${picture}.${form}`)];
    }),
  );

/**
 * An item without food gets the rope's picture, in line with `describeItem`.
 */
const findPicture = ({ food }: PetItem) =>
  food ? `/pictures/food/${food.type}.svg` : '/pictures/capture/rope.svg';

export function describeItem(item: PetItem, call: Linker): MessageInitShape<typeof ItemTypeSchema> {
  const { id, name, description, rarity, food } = item;
  const common = {
    id,
    name,
    rarity,
    iconUrl: call.link(findPicture(item)),
    obtainWay: Obtain.TREASURE_AND_SHELVES,
  };
  // Having no food is what makes an item a capture item, and the rope is the one capture type.
  // Another item without food would be described with the rope's type as well.
  if (!food) {
    const captureType = describeRope(call);
    const captureItem = { captureTypeId: captureType.id, captureType };
    return { ...common, description, choice: { case: 'captureItem', value: captureItem } };
  }
  // For food, the restored amount is added to the description: with `restores` at 2, the text ends
  // in `♥x2`.
  const { type, restores, tips } = food;
  return {
    ...common,
    description: `${description}，喂给幻兽可恢复♥x${restores}`,
    choice: {
      case: 'vitalityItem',
      value: {
        vitalityRestored: restores,
        foodTypeId: type,
        foodType: describeFoodType(item, call),
        tips: [...tips],
        assets: {
          pictureOfFruitTrees: call.link(chestPictures.full),
          pictureOfFruitlessTrees: call.link(chestPictures.empty),
        },
      },
    },
  };
}

/**
 * The id is the type of the food, while name and icon come from the item. Gives undefined for an
 * item without food.
 */
const describeFoodType = (item: PetItem, call: Linker) =>
  item.food && { id: item.food.type, name: item.name, iconUrl: call.link(findPicture(item)) };

const describeRope = (call: Linker) => ({
  id: 'rope',
  name: rope.name,
  iconUrl: call.link(findPicture(rope)),
});
