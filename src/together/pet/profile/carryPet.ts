import { petClient, togetherClient } from '#/data/clients';
import { ApiCallError, AppException } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { tellChange } from '#/services/changes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';

/** The HTTP status while a workout is open: the pet can't be changed then. */
const workoutUnfinished = 412;

const callOptions = { timeoutMs: onceOnlyTimeoutMs };

const question =
  '你的上次运动由于某种原因还没有结束，需要结束该次运动才能更换携带的幻兽。是否结束该次运动？';

/**
 * Sets the pet that the user carries on workouts. An empty id means none. Resolves with false if the user prefers to
 * continue an open workout.
 */
export async function carryPet(petId: string): Promise<boolean> {
  try {
    await petClient().callUpdateEquippedPet({ petId }, callOptions);
    return true;
  } catch (error) {
    if (!(error instanceof ApiCallError) || error.httpStatus !== workoutUnfinished) throw error;
  }
  if ((await showConfirmDialog('更换幻兽', { message: question })) === 'left') return false;
  await cancelUnfinishedWorkouts();
  await petClient().callUpdateEquippedPet({ petId }, callOptions);
  return true;
}

async function cancelUnfinishedWorkouts(): Promise<void> {
  const cancelled = new Set<string>();
  for (;;) {
    const { activity } = await togetherClient().callGetCurrentActivity({});
    if (!activity?.id) return;
    if (cancelled.has(activity.id)) throw new AppException('上次运动没有结束，请稍后重试');
    cancelled.add(activity.id);
    await togetherClient()
      .callCancelActivity({ activityId: activity.id }, callOptions)
      .finally(() => tellChange('workout', activity.id));
  }
}
