import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { ActivityRepository } from '../store/ActivityRepository';

/** An older workout is offered on the map only, not at the start. */
const maxAgeMs = 24 * 3_600_000;

/** True when the app was killed during a workout, less than a day ago. */
export async function hasOpenWorkout(now = Date.now()): Promise<boolean> {
  const self = getService(UserProfileStore).getCurrentUserProfile();
  if (!self) return false;
  const found = await new ActivityRepository(self.id).findLatestUnfinishedActivity();
  return found !== undefined && now - found.beginTime.getTime() < maxAgeMs;
}
