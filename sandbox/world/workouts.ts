import { seededRandom } from '../random.ts';
import type { Person } from './people.ts';
import { days, hours } from './time.ts';

/** What somebody has recorded while they were on their way. */
export interface Workout {
  id: string;
  personId: string;
  startedAt: number;
  seconds: number;
  meters: number;
  /** Path of a picture of the way on the map. */
  map: string;
}

const mostWorkouts = 30;

/** Some people record all that they do, and every third one nothing. */
export function createWorkouts(people: readonly Person[], now: number): Workout[] {
  return people.flatMap(({ id: personId }, index) => {
    const random = seededRandom(`workouts ${personId}`);
    const count = index % 3 === 2 ? 0 : random.integer(2, mostWorkouts);
    return Array.from({ length: count }, (_, place) => {
      const meters = random.integer(1200, 21_000);
      return {
        id: `w-${personId}-${place}`,
        personId,
        startedAt: now - days(2 + place * 4) + hours(random.integer(0, 12)),
        seconds: Math.round((meters / 1000) * random.integer(310, 900)),
        meters,
        map: `/pictures/track/${personId}-${place}.svg`,
      };
    });
  });
}
