/*
 * Tests how often finds appear along a street, and how pets and chests are taken and come back.
 * Each test starts with empty collections and passes the time as a number, so hours go by without
 * waiting.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Position } from '../map/ground.ts';
import { measureLine } from '../map/walks.ts';
import { Collection, type StoredRecord } from '../records.ts';
import type { Keeper, Pet, SpotVisit } from '../world/pets.ts';
import { hours } from '../world/time.ts';
import { type Chest, listFindsNear, openChest, revealPet, type WildPet } from './finds.ts';
import { findKeeper, listPets } from './pets.ts';

const now = Date.UTC(2025, 4, 1);
const hold = <T extends StoredRecord>() => new Collection<T>([], () => {});
const openDb = () => ({
  pets: hold<Pet>(),
  keepers: hold<Keeper>(),
  spotVisits: hold<SpotVisit>(),
});

/** Along the streets east of the lake. */
const street: Position[] = [
  [120.17, 30.25],
  [120.17, 30.28],
];

let db: ReturnType<typeof openDb>;
beforeEach(() => {
  db = openDb();
});

/**
 * Returns the nearest find of the kind. The cast hides that there may be none.
 */
function meet<Kind extends 'pet' | 'chest'>(kind: Kind, time = now) {
  const finds = listFindsNear(db, 'ann', [120.17, 30.26], time);
  return finds.find((find) => find.kind === kind) as Kind extends 'pet' ? WildPet : Chest;
}

it('places a find every few minutes', () => {
  const { metres, placeAt } = measureLine(street);
  const found = new Set<string>();
  for (let walked = 0; walked < metres; walked += 10) {
    const near = listFindsNear(db, 'ann', placeAt(walked), now);
    // The steps of 10 metres meet the same find repeatedly, so the set counts each id once.
    for (const { id, metres } of near) if (metres < 50) found.add(id);
  }
  // 0.03 degrees of latitude are about 3.3 km, or 42 minutes at this pace, so the limits allow 6
  // to 20 finds.
  const minutes = metres / 80;
  expect(minutes / found.size).toBeGreaterThan(2);
  expect(minutes / found.size).toBeLessThan(8);
});

it('gives each person who finds a pet one, and another one hours later', () => {
  const { id, at, possible } = meet('pet');
  // About 67 metres north: too far to take the pet, but near enough to notice it.
  const far: Position = [at[0], at[1] + 0.0006];
  expect(() => revealPet(db, 'ann', id, far, now)).toThrow('离它还有点远');
  expect(() => revealPet(db, 'ann', id, undefined, now)).toThrow('不在这里');
  const { find } = revealPet(db, 'ann', id, at, now);
  expect(possible).toContain(find.found?.species);
  // The pet is still visible as found, so this gives no second one.
  revealPet(db, 'ann', id, at, now);
  revealPet(db, 'ben', id, at, now);
  expect([listPets(db, 'ann').length, listPets(db, 'ben').length]).toEqual([1, 1]);

  // After ten minutes the found pet is gone, and the next one comes after four hours.
  expect(meet('pet', now + hours(1))?.id).not.toBe(id);
  expect(() => revealPet(db, 'ann', id, at, now + hours(1))).toThrow('不在这里');
  revealPet(db, 'ann', id, at, now + hours(5));
  expect(listPets(db, 'ann')).toHaveLength(2);
});

it('fills chests again after some hours', () => {
  const count = () => Object.values(findKeeper(db, 'ann').backpack).reduce((a, b) => a + b);
  const before = count();
  const open = (time: number, metres: number) =>
    openChest(db, 'ann', { ...meet('chest', time), metres }, time);
  // 51 metres is just over the limit, and a millisecond after opening the chest is empty.
  expect([open(now, 51), open(now, 10), open(now + 1, 10)]).toEqual([false, true, false]);
  const first = count();
  expect(first).toBeGreaterThan(before);
  // The content depends on the spot alone, so the refilled chest adds the same count again.
  expect([open(now + hours(5), 10), count() - first]).toEqual([true, first - before]);
});
