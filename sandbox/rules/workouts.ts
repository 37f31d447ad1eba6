import { randomUUID } from 'node:crypto';
import { ApiError } from '../call.ts';
import type { RecordedTrack } from '../kml.ts';
import type { Position } from '../map/ground.ts';
import { measureEffort } from '../map/walks.ts';
import { drawLineAddress } from '../pictures/walk.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { Pet } from '../world/pets.ts';
import type { Recording, Workout, WorkoutWorld } from '../world/workouts.ts';
import { listPets, type PetDb, trainCarriedPet } from './pets.ts';
import { findRoute, type RouteDb } from './routes.ts';

const minTrackMetres = 10;
/** Far above any workout, in any unit. Others see the figures. */
const maxFigure = 1e9;

type WorkoutDb = ReadonlyDatabase<WorkoutWorld>;

/** Write access, for the rules in this file only. */
const writable = (db: WorkoutDb) => db as Database<WorkoutWorld>;

/** A workout as the phone has recorded it. */
export interface RecordedWorkout extends Recording {
  startedAt: number;
  endedAt: number;
  seconds: number;
  meters: number;
  climb: number;
  line: readonly Position[];
}

/** Idempotent: a retry after a lost answer returns the stored workout. */
export function storeWorkout(
  db: PetDb & WorkoutDb,
  personId: string,
  { startedAt, endedAt, seconds, meters, climb, line, ...recording }: RecordedWorkout,
  now: number,
): Workout {
  const { localId, steps, topSpeed, energy } = recording;
  if (!localId) throw invalid('NO_LOCAL_ID', '这条运动记录没有编号');
  const known = db.workouts.find(
    (workout) => workout.personId === personId && workout.recording?.localId === localId,
  );
  if (known) return known;
  const figures = [seconds, meters, climb, steps, topSpeed, energy];
  if (!figures.every((figure) => figure >= 0 && figure <= maxFigure)) {
    throw invalid('BAD_FIGURES', '这条运动记录的数据不对');
  }
  const workout = {
    id: randomUUID(),
    personId,
    // The phone's clock may be ahead.
    startedAt: Math.min(startedAt, now),
    seconds,
    restSeconds: Math.max(0, Math.round((endedAt - startedAt) / 1000) - seconds),
    meters,
    climb,
    map: line.length > 1 ? drawLineAddress(line, 'track') : '',
    recording,
  };
  const company = listCaughtPets(db, workout).length;
  const gains = trainCarriedPet(db, { personId, meters, company }, now);
  return writable(db).workouts.put({ ...workout, ...gains });
}

/** Adds a workout from a track file. */
export function addTrack(
  db: RouteDb & WorkoutDb,
  routeId: string,
  personId: string,
  { points, startedAt, endedAt }: RecordedTrack,
  now: number,
): Workout {
  findRoute(db, routeId);
  const { metres, climb, seconds: usual } = measureEffort(points);
  if (metres < minTrackMetres) throw invalid('NO_TRACK', '这个文件里没有找到轨迹');
  const seconds = Math.round(((endedAt ?? 0) - (startedAt ?? 0)) / 1000);
  return writable(db).workouts.put({
    id: randomUUID(),
    personId,
    startedAt: Math.min(startedAt ?? now, now),
    seconds: seconds > 0 ? seconds : usual,
    meters: metres,
    climb,
    map: drawLineAddress(points, 'track'),
    routeId,
    track: points,
  });
}

/** The metres of all the person's workouts up to this one. */
export const sumDistance = (
  { workouts }: WorkoutDb,
  { personId, startedAt }: Pick<Workout, 'personId' | 'startedAt'>,
): number =>
  workouts
    .filter((workout) => workout.personId === personId && workout.startedAt <= startedAt)
    .reduce((sum, { meters }) => sum + meters, 0);

/** The pets that the person found during the workout. */
export function listCaughtPets(
  db: PetDb,
  { personId, startedAt, seconds, restSeconds = 0 }: Workout,
): Pet[] {
  const endedAt = startedAt + (seconds + restSeconds) * 1000;
  return listPets(db, personId).filter(
    ({ obtainedAt }) => obtainedAt >= startedAt && obtainedAt <= endedAt,
  );
}

const invalid = (code: string, message: string) => new ApiError(400, code, message);
