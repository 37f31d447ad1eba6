/*
 * Checks the rules for pets, backpacks, levels and coins against a small in-memory database that
 * is rebuilt before each test. The rules write into its collections, so a test looks at both the
 * returned value and what is stored afterwards. A fixed `now` is passed to the rules that need a
 * time, which makes hunger exact without a fake clock. Refusals are matched by error code rather
 * than by message.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { Collection, type StoredRecord } from '../records.ts';
import { OrderStatus } from '../world/orders.ts';
import { findFood, rope } from '../world/petItems.ts';
import { hungerPeriod, type Keeper, type Pet, type SpotVisit } from '../world/pets.ts';
import type { CoinOrder } from '../world/shelves.ts';
import type { OpenWorkout, Workout } from '../world/workouts.ts';
import * as pets from './pets.ts';
import { readPlanStatus } from './subscriptions.ts';
import * as wallet from './wallet.ts';
import { storeWorkout } from './workouts.ts';

const now = Date.UTC(2025, 4, 1);
const hold = <T extends StoredRecord>(records: T[] = []) => new Collection(records, () => {});

const [apple, melon] = [findFood('apple').id, findFood('watermelon').id];

/**
 * With `fedAt` at `now`, the given vitality is also the present one. The pet was obtained a full
 * period earlier, so before the walk in the workout test begins, and its 95 points are five short
 * of level 2.
 */
const petOf = (personId: string, id: string, vitality: number): Pet => ({
  id,
  personId,
  speciesId: 1,
  nickname: '苔角鹿',
  obtainedAt: now - hungerPeriod,
  experience: 95,
  meters: 9500,
  vitality,
  fedAt: now,
  isNew: false,
});

/**
 * Ann has a keeper record and two pets. Ben has a pet but no record, so lookups for him fall back
 * to a new keeper.
 */
const openDb = () => ({
  pets: hold([petOf('ann', 'hungry', 3), petOf('ann', 'full', 5), petOf('ben', 'bens', 1)]),
  keepers: hold<Keeper>([
    { id: 'ann', carriedPetId: 'hungry', backpack: { [apple]: 1, [rope.id]: 2 }, coins: 2260 },
  ]),
  spotVisits: hold<SpotVisit>(),
  coinOrders: hold<CoinOrder>(),
  workouts: hold<Workout>(),
  openWorkouts: hold<OpenWorkout>(),
});

let db: ReturnType<typeof openDb>;

beforeEach(() => {
  db = openDb();
});

const feed = (petId: string, itemId: string, when = now) =>
  pets.feedPet(db, { personId: 'ann', petId, itemId }, when);

describe('vitality', () => {
  it.each([
    ['just fed', 5, 0, 5],
    ['a moment before it falls', 5, 1 - 1e-6, 5],
    ['a while later', 5, 2.5, 3],
    ['not fed for weeks', 3, 40, 0],
    ['fed in the future, by a wrong clock', 3, -4, 3],
  ])('%s', (_, vitality, periods, expected) => {
    // Only whole periods count: 2.5 periods take 2 from 5 and leave 3. A negative number puts the
    // reading before the meal, which must not add vitality.
    const later = now + periods * hungerPeriod;
    expect(pets.readVitality({ vitality, fedAt: now }, later)).toBe(expected);
  });

  it('rises from its present value, up to five', () => {
    // After three periods 5 has fallen to 2, and the apple brings it to 3. Adding to the stored 5
    // instead would give a full pet.
    expect(feed('full', apple, now + 3 * hungerPeriod).vitality).toBe(3);
    pets.addToBackpack(db, 'ann', { [melon]: 1 });
    expect(feed('hungry', melon).vitality).toBe(5);
    // Used-up food stays in the backpack with a count of 0, and the rope is untouched.
    expect(pets.findKeeper(db, 'ann').backpack).toEqual({
      [apple]: 0,
      [melon]: 0,
      [rope.id]: 2,
    });
  });

  it.each([
    ['PET_FULL', 'full', apple],
    ['NOT_FOOD', 'hungry', rope.id],
    ['NO_FOOD_LEFT', 'hungry', melon],
    ['ITEM_NOT_FOUND', 'hungry', 'stone'],
    ['PET_NOT_FOUND', 'bens', apple],
  ])('keeps the food when it refuses: %s', (code, petId, itemId) => {
    // Feeding writes to both collections, so both are compared: neither the food nor the pet may
    // change.
    const before = [db.keepers.all(), db.pets.all()];
    expect(() => feed(petId, itemId)).toThrow(expect.objectContaining({ code }));
    expect([db.keepers.all(), db.pets.all()]).toEqual(before);
  });
});

// 260 points pay 100 for level 2 and 150 for level 3, leaving 10. At level 10 the points stop at
// 1200, however much experience there is.
it.each([
  [0, 1, 0],
  [99, 1, 99],
  [100, 2, 0],
  [260, 3, 10],
  [4099, 9, 999],
  [4100, 10, 0],
  [90_000, 10, 1200],
])('%i points of experience are level %i and %i points', (experience, level, points) => {
  expect(pets.readLevel(experience)).toEqual({ level, points });
});

// Length is counted in visible characters after trimming: the joined family emoji is one, so with
// five more it just fits the limit of six.
it.each([
  ['青苔', '青苔'],
  [' 天目山小鹿 ', '天目山小鹿'],
  ['👨‍👩‍👧一家三口呀', '👨‍👩‍👧一家三口呀'],
  ['天目山的小鹿呀', 'NICKNAME_TOO_LONG'],
  ['  ', 'NICKNAME_MISSING'],
])('called “%s”: %s', (nickname, expected) => {
  const rename = () => pets.renamePet(db, 'ann', 'hungry', nickname).nickname;
  // An expected value of only capitals and underscores is an error code; anything else is the
  // stored name.
  if (/^[A-Z_]+$/.test(expected)) {
    expect(rename).toThrow(expect.objectContaining({ code: expected }));
  } else {
    expect(rename()).toBe(expected);
  }
});

it('gives the carried pet experience, and vitality for each pet met, once for each workout', () => {
  const recording = { localId: 'walk', sport: 3, steps: 1, topSpeed: 1, energy: 1, message: '' };
  const walk = { startedAt: now, endedAt: now, seconds: 60, meters: 1250, climb: 0, line: [] };
  pets.givePet(db, 'ann', 2, now);
  const send = () => storeWorkout(db, 'ann', { ...walk, ...recording }, now);
  // 1250 metres give 12.5 points, rounded up to 13. The second send repeats the answer, but the
  // pet below gains only once: 95 + 13 = 108.
  expect([send().petExperience, send().petExperience]).toEqual([13, 13]);
  expect(db.pets.get('hungry')).toMatchObject({ experience: 108, meters: 10_750, vitality: 4 });
  expect(db.pets.get('full')).toMatchObject({ experience: 95, meters: 9500 });
});

describe('coins', () => {
  const exchange = (goodsId: string, count: number) =>
    wallet.exchangeCoins(db, { personId: 'ann', goodsId, count });

  it('are exchanged to the last hundredth', () => {
    // Two exchanges cost 2000 of the 2260 and add ten apples to the one already there. Three would
    // cost 3000, which is the refused case below.
    expect(exchange('apples', 2)).toMatchObject({ coins: 260, backpack: { [apple]: 11 } });
    db.keepers.put({ ...pets.findKeeper(db, 'ann'), coins: 1000 });
    expect(exchange('apples', 1).coins).toBe(0);
  });

  it.each([
    ['COINS_TOO_LOW', 'apples', 3],
    ['BAD_COUNT', 'apples', 0],
    ['BAD_COUNT', 'apples', -1],
    ['GOODS_NOT_FOUND', 'picnic', 1],
    ['GOODS_NOT_FOUND', 'spring-strawberries', 1],
    ['GOODS_NOT_FOUND', 'gold', 1],
  ])('stay when an exchange is refused: %s for %s × %i', (code, goodsId, count) => {
    expect(() => exchange(goodsId, count)).toThrow(expect.objectContaining({ code }));
    expect(pets.findKeeper(db, 'ann')).toMatchObject({ coins: 2260, backpack: { [apple]: 1 } });
  });

  it('are added once for each order, and a retry returns the same order', () => {
    const order = wallet.orderCoins(db, 'ann', 'coins-60', now);
    // An unpaid order is reused for the same person and goods; once it is paid, the next call
    // makes a new one.
    expect(wallet.orderCoins(db, 'ann', 'coins-60', now)).toEqual(order);
    expect(wallet.orderCoins(db, 'ben', 'coins-60', now).id).not.toBe(order.id);

    wallet.payCoins(db, order, now);
    const paid = db.coinOrders.get(order.id) as CoinOrder;
    expect(readPlanStatus(paid, now)).toBe(OrderStatus.Paid);
    expect(() => wallet.payCoins(db, paid, now)).toThrow();
    // Balances are in hundredths, so 60 coins add 6000, and the refused second payment adds
    // nothing.
    expect(pets.findKeeper(db, 'ann').coins).toBe(2260 + 6000);
    expect(wallet.orderCoins(db, 'ann', 'coins-60', now).id).not.toBe(order.id);
  });
});
