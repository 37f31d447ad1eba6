import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { serviceKey } from './locator';

export interface UserProfileStore {
  /** The profile of the signed-in user. Before the session is restored, the stored one. */
  getCurrentUserProfile(): UserBaseProfile | undefined;
  /** Sets the profile and stores it for the next start. */
  setCurrentUserProfile(profile: UserBaseProfile): Promise<void>;
  /** Deletes the profile, also the stored one. */
  clearCurrentUserProfile(): Promise<void>;
}

export const UserProfileStore = serviceKey<UserProfileStore>('UserProfileStore');
