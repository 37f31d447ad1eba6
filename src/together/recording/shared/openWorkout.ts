import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { ActivityRepository } from '../store/ActivityRepository';

/** An older one waits on the map until the person comes there. */
const maxAgeMs = 24 * 3_600_000;

/** True when the phone has ended the app during a workout of the last day. */
export async function hasOpenWorkout(now = Date.now()): Promise<boolean> {
  const self = getService(UserProfileStore).getCurrentUserProfile();
  if (!self) return false;
  const found = await new ActivityRepository(self.id).findLatestUnfinishedActivity();
  return found !== undefined && now - found.beginTime.getTime() < maxAgeMs;
}
