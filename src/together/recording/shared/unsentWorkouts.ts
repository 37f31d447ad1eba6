import type { Activity } from '#/proto/gen/together_pb';
import { ActivityRepository } from '../store/ActivityRepository';
import { buildLocalActivityMessage } from '../store/activityMessages';
import { syncLocalActivity } from '../store/syncLocalActivity';

/** What somebody has finished on this phone and the backend doesn't know yet, the newest first. */
export async function listUnsentWorkouts(userId: string): Promise<Activity[]> {
  try {
    const workouts = await new ActivityRepository(userId).listUnsyncedLocalActivities();
    return workouts.map((workout) => buildLocalActivityMessage(workout));
  } catch (error) {
    console.debug('unsent workouts not readable:', error);
    return [];
  }
}

/** True when it has arrived. */
export const sendWorkout = (userId: string, id: string): Promise<boolean> =>
  syncLocalActivity(new ActivityRepository(userId), id);
