/*
 * Checks how messages of the server become the views of pets: portrait, level, duration, colour,
 * names and stars. The cases share one species and the built-in configuration with one level
 * added. The current time is passed in, so the results don't depend on the clock.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import {
  type Config,
  ConfigSchema,
  Element,
  PetSchema,
  PetSpeciesSchema,
} from '#/proto/gen/pet_pb';
import { builtInConfig } from './builtInConfig';
import {
  buildMyPetView,
  buildPetSpeciesView,
  formatAcquaintanceDuration,
  parseColorHex,
} from './petViews';
import { listVitalityStars } from './vitalityStars';

const now = Date.UTC(2026, 4, 20, 12);
const hour = 3_600_000;
const config = create(
  ConfigSchema,
  builtInConfig.petConfig as MessageInitShape<typeof ConfigSchema>,
);
// The built-in configuration has no levels. Level 2 is the only one added, so level 3 serves as
// the unknown one. The levels are created inside a message because an initialiser isn't a finished
// message.
config.allLevels = create(ConfigSchema, {
  allLevels: [{ currentLevel: 2, expToNextLevel: 80 }],
}).allLevels;

/**
 * The built-in configuration has no food type "durian", so this favourite tests that unknown foods
 * are dropped.
 */
const species = create(PetSpeciesSchema, {
  id: 7,
  name: '泥豆鼹',
  element: Element.WATER,
  favoriteFoodTypeIds: ['apple', 'durian', 'orange'],
  assets: {
    sadAnimatedPortrait: 'sad.svg',
    animatedPortrait: 'normal.svg',
    happyAnimatedPortrait: 'happy.svg',
  },
});

/**
 * The fields of a case are spread last and can replace the species. A pet counts as equipped if
 * its id is "equipped".
 */
const viewPet = (pet: MessageInitShape<typeof PetSchema>, of: Config = config) =>
  buildMyPetView(create(PetSchema, { species, ...pet }), of, 'equipped', now);

it.each<[string, MessageInitShape<typeof PetSchema>, object]>([
  ['without strength', { vitality: 0 }, { portraitUrl: 'sad.svg' }],
  ['tired', { vitality: 1 }, { portraitUrl: 'sad.svg' }],
  ['well', { vitality: 2 }, { portraitUrl: 'normal.svg' }],
  ['nearly at its best', { vitality: 4 }, { portraitUrl: 'normal.svg' }],
  ['at its best', { vitality: 5 }, { portraitUrl: 'happy.svg' }],
  ['of a known level', { level: 2 }, { experienceToNextLevel: 80 }],
  ['of an unknown level', { level: 3 }, { experienceToNextLevel: 0 }],
  ['taken along', { id: 'equipped' }, { isEquipped: true }],
  ['left at home', { id: 'other' }, { isEquipped: false }],
  [
    'that has come along for a while',
    { obtainTime: timestampFromMs(now - 50 * hour), accumulatedTotalDistanceMeters: 12_999.9 },
    { acquaintanceText: '相识3天 陪你运动12公里' },
  ],
])('shows a pet %s', (_, pet, shown) => {
  // In the last case, 50 hours are two full days and a started third one, which counts. The
  // distance of 12,999.9 metres is rounded down to 12 kilometres.
  expect(viewPet(pet)).toMatchObject(shown);
});

it.each([
  [-hour, '1分钟'],
  [0, '1分钟'],
  [hour - 1, '59分钟'],
  [hour, '1小时'],
  [24 * hour - 1, '23小时'],
  [24 * hour, '2天'],
  [48 * hour - 1, '2天'],
])('formats the time since a pet was caught: %d ms', (passed, text) => {
  // A catch in the future still gives one minute, the smallest duration. Hours are rounded down,
  // but from 24 hours on the started day counts, so "1天" doesn't occur.
  const { number, unit } = formatAcquaintanceDuration(now - passed, now);
  expect(number + unit).toBe(text);
});

it.each([
  ['#1FFD91', '#1ffd91ff'],
  ['1FFD91', '#1ffd91ff'],
  ['0x80FFFFFF', '#ffffff80'],
  ['', 'white'],
  ['green', 'white'],
])('reads the colour "%s"', (text, color) => {
  // Eight digits begin with the opacity, which CSS wants at the end: 80FFFFFF becomes ffffff80.
  // Six digits get ff, and unreadable text gives white.
  expect(parseColorHex(text)).toBe(color);
});

it('takes the names of element and foods from the configuration', () => {
  const { species: shown } = viewPet({});
  expect(shown).toMatchObject({ elementName: '水', elementColor: '#00cafdff', isCollected: false });
  // The species lists the apple before the orange, but the view shows the orange first.
  expect(shown.favoriteFoods.map(({ name }) => name)).toEqual(['橘子', '苹果']);
  expect(viewPet({}, create(ConfigSchema)).species).toMatchObject({
    elementName: '',
    elementColor: 'white',
    favoriteFoods: [],
  });
});

it('marks the collected species', () => {
  const pet = create(PetSchema, { species });
  // The species has the id 7, which only the first list contains.
  expect(buildPetSpeciesView(pet.species, config, [1, 7]).isCollected).toBe(true);
  expect(buildPetSpeciesView(pet.species, config, [1]).isCollected).toBe(false);
});

it.each([
  [0, 0, '-----'],
  [1, 0, 's----'],
  [7, 0, 'hhhhh'],
  [2, 4, 'nnNN-'],
  [0, 1, 'S----'],
  [3, 5, 'nnnHH'],
])('draws vitality %d, and %d after a meal, as %s', (value, preview, drawn) => {
  const stars = listVitalityStars(value, preview).map(({ kind, isPreview }) => {
    // Each star becomes the first letter of its kind, or "-" for an empty one, and a capital marks
    // the preview. Vitality 2 with 4 after the meal gives "nnNN-": two stars owned, two previewed,
    // one empty.
    const letter = kind === 'default' ? '-' : kind.charAt(0);
    return isPreview ? letter.toUpperCase() : letter;
  });
  expect(stars.join('')).toBe(drawn);
});
