import type { Position } from '../map/ground.ts';
import { measureLine } from '../map/walks.ts';
import { drawLineAddress } from '../pictures/walk.ts';
import { type Random, seededRandom } from '../random.ts';
import type { Person } from './people.ts';
import { type Route, walkOf } from './routes.ts';
import { chinaTime, days, hours } from './time.ts';

/** A recorded workout. */
export interface Workout {
  id: string;
  personId: string;
  startedAt: number;
  /** Without pauses. */
  seconds: number;
  /** The time of all pauses. */
  restSeconds?: number;
  meters: number;
  climb?: number;
  /** The path of the picture on the map. Empty without positions. */
  map: string;
  /** The route that the person followed. */
  routeId?: string;
  /** The recorded line. For workouts from a phone, it is in `recording`. */
  track?: readonly Position[];
  /** Only for workouts from a phone. */
  recording?: Recording;
  /** The gains of the pet that came along. */
  petExperience?: number;
  petVitality?: number;
}

export interface Recording {
  /** The phone's id for the workout. */
  localId: string;
  /** A number of `ActivityType`. */
  sport: number;
  steps: number;
  /** Metres per second. */
  topSpeed: number;
  /** In calories. */
  energy: number;
  /** The phone's `LocalActivity` as it came, in base64. */
  message: string;
}

/** A workout that a phone has started on the server but not ended. */
export interface OpenWorkout {
  id: string;
  personId: string;
  startedAt: number;
  isCancelled: boolean;
}

export interface WorkoutWorld {
  workouts: Workout[];
  openWorkouts: OpenWorkout[];
}

/** Left by the person's old phone. */
export const createOpenWorkouts = (people: readonly Person[], now: number): OpenWorkout[] =>
  people
    .filter(({ nickname }) => nickname === '周野')
    .map(({ id }) => ({
      id: `open-${id}`,
      personId: id,
      startedAt: now - days(3),
      isCancelled: false,
    }));

const maxWorkouts = 30;
/** The share of workouts that follow a route. */
const onRoutes = 0.4;

/** Each third person records nothing. */
export function createWorkouts(
  people: readonly Person[],
  routes: readonly Route[],
  now: number,
): Workout[] {
  // Skip routes with only a start and an end.
  const worthy = routes.filter(({ stops }) => stops.length > 2);
  const inTown = worthy.filter(({ categoryId }) => categoryId === 'cityWalk');
  return people.flatMap(({ id: personId }, index) => {
    const random = seededRandom(`workouts ${personId}`);
    const walks = seededRandom(`walks ${personId}`);
    const count = index % 3 === 2 ? 0 : random.integer(2, maxWorkouts);
    const usualRun = seededRandom(`runs ${personId}`).pick(inTown);
    return Array.from({ length: count }, (_, place) => {
      const meters = random.integer(1200, 21_000);
      const id = `w-${personId}-${place}`;
      const startedAt = now - days(2 + place * 4) + hours(random.integer(0, 12));
      const seconds = Math.round((meters / 1000) * random.integer(310, 900));
      return walks.chance(onRoutes)
        ? followRoute({ id, personId, startedAt }, pickRoute(worthy, walks), walks)
        : goToAndFro({ id, personId, startedAt, seconds, meters }, usualRun);
    });
  });
}

/** Prefers the first routes, which are the most popular. */
const pickRoute = (routes: readonly Route[], random: Random) =>
  routes[Math.floor(random.between(0, 1) ** 2 * routes.length)] as Route;

/** Figures are computed on demand, from the route. */
function followRoute(
  workout: Pick<Workout, 'id' | 'personId' | 'startedAt'>,
  route: Route,
  random: Random,
): Workout {
  const clock = random.pick(['06:40', '08:30', '09:15', '13:10', '16:20']);
  const startedAt = chinaTime(workout.startedAt, clock);
  const pace = random.between(0.8, 1.25);
  return {
    ...workout,
    startedAt,
    restSeconds: seededRandom(`rest ${workout.id}`).integer(180, 1500),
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
      return drawLineAddress(walkOf(route).points, 'track');
    },
    get track() {
      return walkOf(route).points;
    },
  };
}

/** The person runs along the same streets each time, and turns back at the end. */
const goToAndFro = (workout: Omit<Workout, 'map' | 'track'>, { id, stops }: Route): Workout => ({
  ...workout,
  get map() {
    const { points, metres } = walkOf({ id, stops });
    return drawLineAddress(repeatLine(points, Math.min(workout.meters, metres)), 'track');
  },
  get track() {
    return repeatLine(walkOf({ id, stops }).points, workout.meters);
  },
});

function repeatLine(points: readonly Position[], metres: number): Position[] {
  const there = measureLine(points);
  const turns = Math.floor(metres / there.metres);
  const laps = Array.from({ length: turns }, (_, lap) => (lap % 2 ? points.toReversed() : points));
  const last = turns % 2 ? points.toReversed() : points;
  const { reached, placeAt } = measureLine(last);
  const rest = metres - turns * there.metres;
  const begun = last.filter((_, index) => (reached[index] as number) < rest);
  return [...laps.flat(), ...begun, placeAt(rest)];
}
