/*
 * Checks which find `chooseActionItem` offers to a person at a fixed place. Each row lists finds
 * by their distance, the current choice and the dismissed ids, and names the id expected back. The
 * finds are built so that their ids carry their distance.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { GeoPoint } from '#/platform/location/geoPoint';
import { PetRefreshPoint_RevealedSchema } from '#/proto/gen/pet_pb';
import { chooseActionItem } from './chooseActionItem';
import type { ChestMapItem, Find, PetMapItem } from './mapItems';

const person = new GeoPoint(30, 120);
/**
 * Moves only the latitude, where 111,195 metres count as one degree, so 50 metres are about
 * 0.00045 degrees and the longitude plays no part.
 */
const placeNorth = (metres: number) => new GeoPoint(30 + metres / 111_195, 120);

const pet = (metres: number, isFound = false): PetMapItem => ({
  kind: 'pet',
  id: `pet${metres}`,
  position: placeNorth(metres),
  mapPictures: [],
  idlePictures: [],
  found: isFound ? create(PetRefreshPoint_RevealedSchema) : undefined,
});
const chest = (metres: number, more: Partial<ChestMapItem> = {}): ChestMapItem => ({
  kind: 'chest',
  id: `chest${metres}`,
  position: placeNorth(metres),
  picture: '',
  possibility: '',
  ...more,
});
/**
 * The moment doesn't matter, because a chest counts as taken as soon as `emptyUntil` is defined.
 */
const emptyUntil = new Date();

it.each<[string, Find[], { currentId?: string; letGoIds?: string[] }, string | undefined]>([
  ['the nearest', [pet(40), chest(10)], {}, 'chest10'],
  ['nothing out of reach', [pet(50.1)], {}, undefined],
  ['something just within reach', [pet(49.9)], {}, 'pet49.9'],
  [
    'still the same one when another is nearer',
    [pet(40), pet(10)],
    { currentId: 'pet40' },
    'pet40',
  ],
  ['another one when it is out of reach', [pet(60), pet(10)], { currentId: 'pet60' }, 'pet10'],
  ['not what the person has let go', [pet(10), pet(20)], { letGoIds: ['pet10'] }, 'pet20'],
  ['no pet that has been found', [pet(10, true)], {}, undefined],
  ['no empty chest', [chest(10, { emptyUntil })], {}, undefined],
  [
    'an empty chest that the person looks into',
    [chest(10, { emptyUntil })],
    { currentId: 'chest10' },
    'chest10',
  ],
  ['a chest that has just opened', [chest(10, { emptyUntil, loot: '橘子×1' })], {}, 'chest10'],
])('offers %s', (_, finds, { currentId, letGoIds = [] }, expected) => {
  const choice = { currentId, letGoIds: new Set(letGoIds), position: person };
  expect(chooseActionItem(finds, choice)?.id).toBe(expected);
  // Repeats each row without a position, which must yield nothing even when a current choice is
  // given.
  expect(chooseActionItem(finds, { ...choice, position: undefined })).toBeUndefined();
});
