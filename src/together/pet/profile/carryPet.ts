import { petClient, togetherClient } from '#/data/clients';
import { ApiCallError, AppException } from '#/data/errors';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { tellChange } from '#/services/changes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';

/** A pet can't be changed in the middle of a workout. */
const workoutUnfinished = 412;

const callOptions = { timeoutMs: maxOnceOnlyMs };

const question =
  '你的上次运动由于某种原因还没有结束，需要结束该次运动才能更换携带的幻兽。是否结束该次运动？';

/**
 * Takes the pet along on workouts; an empty id leaves all at home. False when the person would rather go
 * on with a workout.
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
