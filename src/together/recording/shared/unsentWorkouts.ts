import type { Activity } from '#/proto/gen/together_pb';
import { showTextToast } from '#/widgets/toast/toasts';
import { ActivityRepository } from '../store/ActivityRepository';
import { buildLocalActivityMessage } from '../store/activityMessages';
import { findRefusal, syncLocalActivity, uploadWaiting } from '../store/syncLocalActivity';

/** How long a list waits for uploads. A slow one continues, and the list is refreshed after it. */
const maxUploadWaitMs = 3000;

/**
 * Lists the finished workouts on this phone that can't be uploaded now, newest first. Tries to upload them before: after
 * a lost answer, the backend has one already, and a list of both would show it twice.
 */
export async function listUnsentWorkouts(userId: string): Promise<Activity[]> {
  const repository = new ActivityRepository(userId);
  const wait = new Promise((resolve) => setTimeout(resolve, maxUploadWaitMs));
  await Promise.race([uploadWaiting(repository), wait]);
  try {
    const workouts = await repository.listUnsyncedLocalActivities();
    return workouts.map((workout) => buildLocalActivityMessage(workout));
  } catch (error) {
    console.debug('unsent workouts not readable:', error);
    return [];
  }
}

/** Uploads a workout after a tap of the user. Shows a toast if that fails. */
export async function sendWorkout(userId: string, id: string): Promise<void> {
  const repository = new ActivityRepository(userId);
  // A background upload may have succeeded a moment ago.
  const hasArrived =
    (await syncLocalActivity(repository, id)) ||
    (await repository.findLocalActivity(id))?.syncStatus === 'synced';
  if (hasArrived) return;
  const refusal = findRefusal(id);
  showTextToast(
    refusal ? `没有上传：${refusal}。记录还留在这部手机上` : '没有上传成功，请稍后重试',
  );
}
