/*
 * Feeds made-up positions to a real recorder and times only the synchronous work. The workout and
 * the point counter live in the module, so a later call in the same page continues where the last
 * one ended: after 2000 points, the next call starts at index 2000.
 */
import { ValueNotifier } from '#/services/notifier';
import { RecordedWorkout } from '#/together/recording/recorder/RecordedWorkout';
import { ActivityRepository } from '#/together/recording/store/ActivityRepository';

const body = { heightCentimeters: 170, weightKilograms: 65 };
const secondsBetween = 2;
/** A phone writes each point alone, but has two seconds for it. */
const pointsOfWrite = 5;
const metersPerDegree = 111_195;

let workout: RecordedWorkout | undefined;
let points = 0;

/** Runs in the page. Adds points to the same workout, and returns the milliseconds for each of them. */
export async function recordPoints(count: number): Promise<number> {
  workout ??= await beginWorkout();
  let busy = 0;
  for (const end = points + count; points < end; points += 1) {
    const start = performance.now();
    const time = new Date(Date.UTC(2026, 4, 1) + points * secondsBetween * 1000);
    // The walk leads north by 2.6 metres every 2 seconds, which agrees with the speed of 1.3.
    const point = {
      longitude: 120.1,
      latitude: 30 + (points * 2.6) / metersPerDegree,
      time,
      elevationMeter: 10,
      speed: 1.3,
      bearing: 0,
      accuracy: 5,
    };
    workout.note({ type: 'changeLocation', time, point });
    workout.update({ type: 'position', point, body });
    workout.update({ type: 'time', duration: points * secondsBetween * 1000 });
    busy += performance.now() - start;
    // Writing is awaited after the clock has stopped, so `busy` leaves out the time spent waiting
    // for the store.
    if (points % pointsOfWrite === 0) await workout.flush();
  }
  return busy / count;
}

async function beginWorkout(): Promise<RecordedWorkout> {
  const repository = new ActivityRepository('bench');
  const activity = await repository.createLocalActivity();
  return new RecordedWorkout(
    repository,
    activity,
    new ValueNotifier<typeof activity | undefined>(undefined),
    new ValueNotifier(false),
  );
}
