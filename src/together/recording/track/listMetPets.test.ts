/*
 * Tests which pets listMetPets keeps, and where on the track it puts them. Events and summaries
 * are built as protobuf messages, and each result is compared as a name with its share.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { PetActivitySummarySchema, type PetRefreshPointSchema } from '#/proto/gen/pet_pb';
import { EventSchema } from '#/proto/gen/together_pb';
import { listMetPets } from './listMetPets';

const at = (longitude: number) => ({ latitude: 30, longitude });
/**
 * 4 degrees long in all, with a pause at 121. A pet at 121 therefore has the share 0.25, at 122 it
 * is 0.5, and at 123 it is 0.75.
 */
const way = [
  [at(120), at(121)],
  [at(121), at(124)],
];

const seePet = (id: string, longitude: number, rarity = 1) => ({
  id,
  locationGcj02: at(longitude),
  choice: { case: 'revealed' as const, value: { petSpecies: { name: id, rarity } } },
});
const hidden = { id: 'hidden', locationGcj02: at(122), choice: { case: 'unrevealed', value: {} } };

const hear = (...points: MessageInitShape<typeof PetRefreshPointSchema>[]) =>
  create(EventSchema, {
    choice: {
      case: 'attachablePoints',
      value: {
        points: points.map((value) => ({ choice: { case: 'petRefreshPoint' as const, value } })),
      },
    },
  });

const caught = create(PetActivitySummarySchema, {
  capturedPets: [
    { pet: { id: 'p1', nickname: '石头', species: {} }, captureLocationGcj02: at(123) },
    { pet: { id: 'lost', species: {} } },
  ],
});

// Fox and mole are equally rare at the same place; the sort is stable, so the fox, heard first,
// stays. A caught pet wins its place even against the rarer deer.
test.each([
  ['nobody', [], undefined, []],
  [
    'one of whom the phone has heard twice',
    [hear(seePet('fox', 121)), hear(seePet('fox', 121))],
    undefined,
    ['fox 0.25'],
  ],
  [
    'the rarest at each place',
    [hear(seePet('deer', 122), seePet('fox', 122, 3), seePet('mole', 122, 3))],
    undefined,
    ['fox 0.5'],
  ],
  ['none that has not shown itself', [hear(hidden as never)], undefined, []],
  [
    'the caught one where another was seen',
    [hear(seePet('deer', 123, 3), seePet('fox', 120))],
    caught,
    ['fox 0', '石头 0.75'],
  ],
])('shows %s', (_, events, summary, expected) => {
  const pets = listMetPets(events, summary, way);
  expect(pets.map(({ name, share }) => `${name} ${share}`)).toEqual(expected);
});
