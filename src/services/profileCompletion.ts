import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { GenderOfPeltra, type UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { getService } from './locator';
import { AppSession } from './session';
import { UserProfileStore } from './userProfileStore';

const skippedKey = 'complete_profile_skipped';

/** An incomplete profile is asked for before the main page. */
export function isProfileComplete({ nickname, gender, avatarUrl }: UserBaseProfile): boolean {
  return nickname !== '' && gender !== GenderOfPeltra.GENDER_UNSPECIFIED && avatarUrl !== '';
}

/** True at each start until the user has completed the profile or skipped it. */
export async function isProfileCompletionPending(): Promise<boolean> {
  if (getService(AppSession).token === '') return false;
  const profile = getService(UserProfileStore).getCurrentUserProfile();
  if (!profile || isProfileComplete(profile)) return false;
  return (await userKeyValueCache.readKeyValueBool(skippedKey)) !== true;
}

export function skipProfileCompletion(): Promise<void> {
  return userKeyValueCache.putKeyValue(skippedKey, true);
}
