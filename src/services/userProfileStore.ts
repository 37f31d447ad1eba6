import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { serviceKey } from './locator';

export interface UserProfileStore {
  /** The signed-in person's profile; before the session is restored, the one stored last. */
  getCurrentUserProfile(): UserBaseProfile | undefined;
  /** Keeps the profile and stores it for the next start. */
  setCurrentUserProfile(profile: UserBaseProfile): Promise<void>;
  /** Forgets the profile, also the stored one. */
  clearCurrentUserProfile(): Promise<void>;
}

export const UserProfileStore = serviceKey<UserProfileStore>('UserProfileStore');
