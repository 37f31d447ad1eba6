import { seededRandom } from '../random.ts';
import type { Person } from './people.ts';
import { findFood, rope } from './petItems.ts';
import { species } from './petSpecies.ts';
import { days, hours } from './time.ts';
import type { Workout } from './workouts.ts';

export interface Pet {
  id: string;
  personId: string;
  speciesId: number;
  nickname: string;
  obtainedAt: number;
  /** The total since the pet was found. */
  experience: number;
  /** The total distance of workouts with this pet. */
  meters: number;
  /** The value at `fedAt`. It falls with time. */
  vitality: number;
  fedAt: number;
  isNew: boolean;
}

/** A person's items and coins. They are in one record, so that a purchase changes both at once. */
export interface Keeper {
  /** The id of the person. */
  id: string;
  /** Empty when no pet is carried. */
  carriedPetId: string;
  /** The count for each item id. */
  backpack: Readonly<Record<string, number>>;
  /** In hundredths of a coin. */
  coins: number;
}

/** The last time that a person took something from a spot. */
export interface SpotVisit {
  id: string;
  personId: string;
  spotId: string;
  /** The species of the found pet, or 0 for a chest. */
  speciesId: number;
  time: number;
}

export interface PetWorld {
  pets: Pet[];
  keepers: Keeper[];
  spotVisits: SpotVisit[];
}

export const fullVitality = 5;
/** Vitality falls by one in this time. */
export const hungerPeriod = hours(12);

/** The experience that each level needs. After the last one, it stays full. */
export const levels = [100, 150, 200, 300, 400, 500, 650, 800, 1000, 1200] as const;

const packBackpack = (foods: Record<string, number>, ropes = 0): Keeper['backpack'] => ({
  ...Object.fromEntries(Object.entries(foods).map(([type, count]) => [findFood(type).id, count])),
  ...(ropes && { [rope.id]: ropes }),
});

/** The items and coins of new users. */
export const newKeeper = (id: string): Keeper => ({
  id,
  carriedPetId: '',
  backpack: packBackpack({ apple: 3, orange: 2 }),
  coins: 2000,
});

/**
 * Species, nickname, vitality, experience, kilometres, and days since it was found. The first pet is the carried one.
 */
type PetPlan = readonly [
  speciesKey: string,
  nickname: string,
  vitality: number,
  experience: number,
  kilometres: number,
  metDaysAgo: number,
];

interface KeeperPlan {
  pets: readonly PetPlan[];
  /** Whether the newest pet is still marked as new. */
  hasNew?: boolean;
  backpack: Keeper['backpack'];
  coins: number;
}

/** All other people have no pets yet. */
const keeperPlans: Record<string, KeeperPlan> = {
  林小满: {
    pets: [
      ['mossdeer', '青苔', 5, 860, 86.4, 212],
      ['kitefox', '小纸鸢', 3, 430, 43.1, 120],
      ['teapuff', '茶团团', 4, 190, 19.2, 96],
      ['persimmon', '火柿子', 1, 95, 9.5, 26],
      ['lotusotter', '荷包蛋', 2, 240, 24, 26],
      ['boulder', '石头', 0, 30, 3.2, 14],
      ['moonheron', '月影鹭', 3, 0, 0, 0.1],
    ],
    hasNew: true,
    backpack: packBackpack({ orange: 12, apple: 8, strawberry: 5, watermelon: 2, banana: 6 }, 3),
    coins: 26_850,
  },
  陈屿: {
    pets: [
      ['boulder', '大宝', 4, 5300, 1204.6, 365],
      ['mudmole', '泥豆鼹', 2, 120, 12.9, 30],
      ['teapuff', '一小团', 1, 60, 6.4, 12],
    ],
    // None of the pets likes this food.
    backpack: packBackpack({ watermelon: 1 }, 1),
    coins: 1260,
  },
  周野: {
    pets: [
      ['persimmon', '小火苗', 4, 700, 70.2, 90],
      ['lotusotter', '荷叶獭', 3, 40, 4.1, 5],
    ],
    backpack: packBackpack({ orange: 4, watermelon: 3 }),
    coins: 8000,
  },
};

const collector = '钱塘老王';
const collectorsPets = 68;
const petNames = [
  '豆包',
  '汤圆',
  '年糕',
  '桂花',
  '青团',
  '小笼',
  '定胜糕',
  '藕粉',
  '酥鱼',
  '片儿川',
];

/** Makes the pets of a person who finds one every few days. */
function collectPets(): PetPlan[] {
  const random = seededRandom('collector');
  return Array.from({ length: collectorsPets }, (_, place) => {
    const { key, name } = random.pick(species);
    const kilometres = random.integer(2, 160);
    return [
      key,
      random.chance(0.6) ? random.pick(petNames) : name,
      random.integer(0, fullVitality + 1),
      kilometres * 10,
      kilometres,
      500 - place * 7,
    ];
  });
}

export function createPets(
  people: readonly Person[],
  workouts: readonly Workout[],
  firstStart: number,
  now: number,
): PetWorld {
  const plans: Record<string, KeeperPlan> = {
    ...keeperPlans,
    [collector]: {
      pets: collectPets(),
      backpack: packBackpack({ apple: 40, banana: 25, strawberry: 9 }, 12),
      coins: 152_000,
    },
  };
  const keepers = people.flatMap(({ id, nickname }) => {
    const plan = plans[nickname];
    return plan ? [{ id, plan }] : [];
  });
  return {
    pets: keepers.flatMap(({ id, plan }) =>
      plan.pets.map((pet, place) => {
        const isNew = plan.hasNew === true && place === plan.pets.length - 1;
        const created = createPet(id, place, pet, firstStart);
        const share = (place + 1) / (plan.pets.length + 1);
        const obtainedAt = findMeeting(workouts, created, share);
        // Keep the moods, until somebody feeds the pet.
        return { ...created, obtainedAt, fedAt: now, isNew };
      }),
    ),
    keepers: keepers.map(({ id, plan: { backpack, coins } }) => ({
      id,
      carriedPetId: petId(id, 0),
      backpack,
      coins,
    })),
    spotVisits: [],
  };
}

/** Places the find in a workout of the person, if there is one: pets are found on the way. */
function findMeeting(
  workouts: readonly Workout[],
  { personId, obtainedAt }: Pick<Pet, 'personId' | 'obtainedAt'>,
  share: number,
): number {
  // Skip workouts on routes: their time is computed on demand.
  const walk = workouts.find(
    (workout) =>
      workout.personId === personId &&
      !workout.routeId &&
      Math.abs(workout.startedAt - obtainedAt) < days(1),
  );
  return walk ? walk.startedAt + share * walk.seconds * 1000 : obtainedAt;
}

const petId = (personId: string, place: number) => `pet-${personId}-${place}`;

function createPet(
  personId: string,
  place: number,
  [speciesKey, nickname, vitality, experience, kilometres, metDaysAgo]: PetPlan,
  firstStart: number,
): Omit<Pet, 'isNew' | 'fedAt'> {
  return {
    id: petId(personId, place),
    personId,
    speciesId: species.find(({ key }) => key === speciesKey)?.id ?? 0,
    nickname,
    obtainedAt: firstStart - days(metDaysAgo),
    experience,
    meters: kilometres * 1000,
    vitality,
  };
}
