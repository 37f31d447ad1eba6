import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { OpenWorkout, WorkoutWorld } from '../world/workouts.ts';

/* Workouts that old versions of the app have started on the server. The current app records on the phone only. */

type OpenWorkoutDb = ReadonlyDatabase<Pick<WorkoutWorld, 'openWorkouts'>>;

/** Write access, for the rules in this file only. */
const writable = (db: OpenWorkoutDb) => db as Database<Pick<WorkoutWorld, 'openWorkouts'>>;

export const findOpenWorkout = (
  { openWorkouts }: OpenWorkoutDb,
  personId: string,
): OpenWorkout | undefined =>
  openWorkouts.find((workout) => workout.personId === personId && !workout.isCancelled);

/** Idempotent, for a retry after a lost answer. */
export function cancelOpenWorkout(db: OpenWorkoutDb, personId: string, id: string): void {
  const workout = db.openWorkouts.get(id);
  if (workout?.personId !== personId) {
    throw new ApiError(404, 'ACTIVITY_NOT_FOUND', '没有找到正在进行的运动');
  }
  writable(db).openWorkouts.put({ ...workout, isCancelled: true });
}
