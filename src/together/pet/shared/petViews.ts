/*
 * Turns pet messages and the configuration into plain objects that pages can show without further
 * lookups. An owned pet goes through buildMyPetView, which has buildPetSpeciesView resolve the
 * element and foods, then adds duration, distance and portrait. A compendium entry starts from a
 * finished species view and fills the personal fields with zeros and empty texts. Both portrait
 * lookups depend on moodOf, so moving picture, still picture and mood agree for the same vitality.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { Config, Pet, PetAssets, PetSpecies } from '#/proto/gen/pet_pb';
import { isAmount, noValue } from '#/widgets/format/numbers';

/** A pet as pages show it: one of the user's pets, or a species of the compendium. */
export interface MyPetView {
  /** For a species: its number. */
  petId: string;
  species: PetSpeciesView;
  nickname: string;
  /** Empty for a species. */
  acquaintanceText: string;
  level: number;
  experience: number;
  /** 0 when the configuration doesn't know the level. */
  experienceToNextLevel: number;
  vitality: number;
  isNew: boolean;
  isOwned: boolean;
  isEquipped: boolean;
  durationNumber: string;
  durationUnit: string;
  /** Whole kilometres. */
  kilometres: string;
  /** The animated picture for the pet's mood. */
  portraitUrl: string;
}

export interface PetSpeciesView {
  speciesId: number;
  name: string;
  elementName: string;
  elementIconUrl: string;
  /** A CSS colour. */
  elementColor: string;
  rarity: number;
  favoriteFoods: PetFoodItemView[];
  story: string;
  biography: string;
  assets: PetAssets | undefined;
  isCollected: boolean;
  origin: string;
}

export interface PetFoodItemView {
  foodTypeId: string;
  name: string;
  iconUrl: string;
}

export type PetMood = 'sad' | 'normal' | 'happy';

/**
 * Also the number of stars in listVitalityStars, so a change here moves the threshold for "happy"
 * and the length of that row together.
 */
export const maxVitality = 5;

export function moodOf(vitality: number): PetMood {
  // Vitality 5 and above is happy, 2 to 4 normal, 0 and 1 sad.
  if (vitality >= maxVitality) return 'happy';
  return vitality > 1 ? 'normal' : 'sad';
}

/** `equippedPetId` is empty when no pet is equipped. */
export function buildMyPetView(
  pet: Pet,
  config: Config,
  equippedPetId: string,
  now = Date.now(),
): MyPetView {
  const { level, vitality } = pet;
  const species = buildPetSpeciesView(pet.species, config);
  // Without an obtain time the pet counts as obtained just now, which reads as one minute.
  const obtained = pet.obtainTime ? timestampMs(pet.obtainTime) : now;
  const duration = formatAcquaintanceDuration(obtained, now);
  const metres = pet.accumulatedTotalDistanceMeters;
  // Cuts off the fraction, so 1999 metres give "1". The same text goes into acquaintanceText and
  // the kilometres field.
  const kilometres = isAmount(metres) ? String(Math.trunc(metres / 1000)) : noValue;
  return {
    petId: pet.id,
    species,
    nickname: pet.nickname,
    acquaintanceText: `相识${duration.number}${duration.unit} 陪你运动${kilometres}公里`,
    level,
    experience: pet.experiencePoint,
    experienceToNextLevel:
      config.allLevels.find(({ currentLevel }) => currentLevel === level)?.expToNextLevel ?? 0,
    vitality,
    isNew: pet.isNew,
    isOwned: true,
    isEquipped: pet.id === equippedPetId,
    durationNumber: duration.number,
    durationUnit: duration.unit,
    kilometres,
    portraitUrl: findMovingPortrait(species.assets, vitality),
  };
}

/**
 * Takes the happy picture directly: the vitality of 0 set here would make findMovingPortrait
 * choose the sad one.
 */
export function buildCompendiumEntryView(species: PetSpeciesView): MyPetView {
  return {
    petId: String(species.speciesId),
    species,
    nickname: species.name,
    acquaintanceText: '',
    level: 0,
    experience: 0,
    experienceToNextLevel: 0,
    vitality: 0,
    isNew: false,
    isOwned: false,
    isEquipped: false,
    durationNumber: '',
    durationUnit: '',
    kilometres: '',
    portraitUrl: species.assets?.happyAnimatedPortrait ?? '',
  };
}

/**
 * Without a species the result is still complete, with id 0, empty texts and isCollected false, so
 * callers need no check of their own.
 */
export function buildPetSpeciesView(
  species: PetSpecies | undefined,
  config: Config,
  collectedIds: readonly number[] = [],
): PetSpeciesView {
  // An element that the configuration doesn't list leaves name and icon empty, and the empty
  // colour text becomes white.
  const element = config.elements.find((candidate) => candidate.element === species?.element);
  return {
    speciesId: species?.id ?? 0,
    name: species?.name ?? '',
    elementName: element?.name ?? '',
    elementIconUrl: element?.iconUrl ?? '',
    elementColor: parseColorHex(element?.colorHex ?? ''),
    rarity: species?.rarity ?? 0,
    favoriteFoods: listFavoriteFoods(species?.favoriteFoodTypeIds ?? [], config),
    story: species?.story ?? '',
    biography: species?.biography ?? '',
    assets: species?.assets,
    isCollected: species !== undefined && collectedIds.includes(species.id),
    origin: species?.origin ?? '',
  };
}

/** In the reverse order of `typeIds`. */
function listFavoriteFoods(typeIds: readonly string[], { itemTypes }: Config): PetFoodItemView[] {
  // toReversed works on a copy, so the message's own list keeps its order. An id without a
  // matching item type drops out, and one that matches two gives two entries.
  return typeIds.toReversed().flatMap((foodTypeId) =>
    itemTypes.flatMap(({ name, iconUrl, choice }) => {
      // The case has to be checked first: only a vitality item has a value with a foodTypeId.
      const isIt = choice.case === 'vitalityItem' && choice.value.foodTypeId === foodTypeId;
      return isIt ? { foodTypeId, name, iconUrl } : [];
    }),
  );
}

/**
 * Empty when the assets or the picture for this mood are missing.
 */
export function findMovingPortrait(assets: PetAssets | undefined, vitality: number): string {
  const portraits = {
    sad: assets?.sadAnimatedPortrait,
    normal: assets?.animatedPortrait,
    happy: assets?.happyAnimatedPortrait,
  };
  return portraits[moodOf(vitality)] ?? '';
}

export function findStillPortrait(assets: PetAssets | undefined, vitality: number): string {
  const portraits = {
    sad: assets?.portraitSad,
    normal: assets?.portraitNormal,
    happy: assets?.portraitHappy,
  };
  return portraits[moodOf(vitality)] ?? '';
}

/** Reads "1FFD91" and "0xFF1FFD91" (alpha first), and returns a CSS colour. White for other texts. */
export function parseColorHex(text: string): string {
  // For "1FFD91" the optional pair first takes "1F", but the four digits left are too few, so the
  // match backs up and alpha falls back to "ff". For "0xFF1FFD91" alpha is "FF". CSS wants alpha
  // last, so both give "#1ffd91ff".
  const [, alpha = 'ff', color] = /^(?:0x)?#?([\da-f]{2})?([\da-f]{6})$/i.exec(text) ?? [];
  return color ? `#${color}${alpha}`.toLowerCase() : 'white';
}

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const dayMs = 24 * hourMs;

/** Days start at 1, so 24 hours are "2 days". */
export function formatAcquaintanceDuration(obtained: number, now: number) {
  const passed = now - obtained;
  // NaN fails every comparison below and would end up as the text "NaN" minutes.
  if (Number.isNaN(passed)) return { number: noValue, unit: '' };
  // 47 hours are still day 2, and 48 hours start day 3. Hours and minutes count only what has
  // fully passed, so 90 minutes are 1 hour.
  if (passed >= dayMs) return { number: String(Math.floor(passed / dayMs) + 1), unit: '天' };
  if (passed >= hourMs) return { number: String(Math.floor(passed / hourMs)), unit: '小时' };
  // The lower bound of 1 covers the first minute, and also a start that lies after `now`.
  return { number: String(Math.max(1, Math.floor(passed / minuteMs))), unit: '分钟' };
}
