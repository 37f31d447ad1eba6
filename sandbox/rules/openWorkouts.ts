import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { OpenWorkout, WorkoutWorld } from '../world/workouts.ts';

/* Workouts that a phone has begun on the server. Today's phones record by themselves and begin none. */

type OpenWorkoutBooks = ReadonlyDatabase<Pick<WorkoutWorld, 'openWorkouts'>>;

/** The only place where the books are opened for writing. */
const write = (books: OpenWorkoutBooks) => books as Database<Pick<WorkoutWorld, 'openWorkouts'>>;

export const findOpenWorkout = (
  { openWorkouts }: OpenWorkoutBooks,
  personId: string,
): OpenWorkout | undefined =>
  openWorkouts.find((workout) => workout.personId === personId && !workout.isCancelled);

/** May be asked for again by whoever has missed the answer. */
export function cancelOpenWorkout(books: OpenWorkoutBooks, personId: string, id: string): void {
  const workout = books.openWorkouts.get(id);
  if (workout?.personId !== personId) {
    throw new ApiError(404, 'ACTIVITY_NOT_FOUND', '没有找到正在进行的运动');
  }
  write(books).openWorkouts.put({ ...workout, isCancelled: true });
}
