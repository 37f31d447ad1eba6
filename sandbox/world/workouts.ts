import type { Position } from '../map/ground.ts';
import { drawLineAddress } from '../pictures/walk.ts';
import { type Random, seededRandom } from '../random.ts';
import type { Person } from './people.ts';
import { type Route, walkOf } from './routes.ts';
import { chinaTime, days, hours } from './time.ts';

/** What somebody has recorded while they were on their way. */
export interface Workout {
  id: string;
  personId: string;
  startedAt: number;
  seconds: number;
  meters: number;
  climb?: number;
  /** Path of a picture of the way on the map. */
  map: string;
  /** The route that it followed. */
  routeId?: string;
  /** Only where somebody has brought their own line; others follow the route's. */
  track?: readonly Position[];
}

const mostWorkouts = 30;
/** The share of them that follow a route. */
const onRoutes = 0.4;

/** Some people record all that they do, and every third one nothing. */
export function createWorkouts(
  people: readonly Person[],
  routes: readonly Route[],
  now: number,
): Workout[] {
  // Whoever records a walk wants more of it than a beginning and an end.
  const worthy = routes.filter(({ stops }) => stops.length > 2);
  return people.flatMap(({ id: personId }, index) => {
    const random = seededRandom(`workouts ${personId}`);
    const walks = seededRandom(`walks ${personId}`);
    const count = index % 3 === 2 ? 0 : random.integer(2, mostWorkouts);
    return Array.from({ length: count }, (_, place) => {
      const meters = random.integer(1200, 21_000);
      const workout = {
        id: `w-${personId}-${place}`,
        personId,
        startedAt: now - days(2 + place * 4) + hours(random.integer(0, 12)),
        seconds: Math.round((meters / 1000) * random.integer(310, 900)),
        meters,
        map: `/pictures/track/${personId}-${place}.svg`,
      };
      return walks.chance(onRoutes)
        ? followRoute(workout, pickRoute(worthy, walks), walks)
        : workout;
    });
  });
}

/** The first ones are loved most. */
const pickRoute = (routes: readonly Route[], random: Random) =>
  routes[Math.floor(random.between(0, 1) ** 2 * routes.length)] as Route;

/** Its figures are those of the route, which are known when somebody asks for them. */
function followRoute(workout: Workout, route: Route, random: Random): Workout {
  const { id, personId } = workout;
  const clock = random.pick(['06:40', '08:30', '09:15', '13:10', '16:20']);
  const startedAt = chinaTime(workout.startedAt, clock);
  const pace = random.between(0.8, 1.25);
  return {
    id,
    personId,
    startedAt,
    routeId: route.id,
    get meters() {
      return walkOf(route).metres;
    },
    get climb() {
      return walkOf(route).climb;
    },
    get seconds() {
      return Math.round(walkOf(route).seconds * pace);
    },
    get map() {
      return drawLineAddress(walkOf(route).points);
    },
  };
}
