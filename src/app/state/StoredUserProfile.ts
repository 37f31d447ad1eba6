/*
 * Keeps the profile of the current user in memory and, as JSON text, in the profile configuration.
 */
import { getProfileConfig } from '#/data/stores/configDatabase';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import { type UserBaseProfile, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import type { UserProfileStore } from '#/services/userProfileStore';

export class StoredUserProfile implements UserProfileStore {
  private profile: UserBaseProfile | undefined;

  getCurrentUserProfile(): UserBaseProfile | undefined {
    // After a restart the field is empty, so the profile is parsed from the stored text at each
    // call until one is set.
    return this.profile ?? messageFromProtoJson(UserBaseProfileSchema, getProfileConfig().baseJson);
  }

  async setCurrentUserProfile(profile: UserBaseProfile): Promise<void> {
    // Set before saving, so that readers get the new profile without waiting for the store.
    this.profile = profile;
    const config = getProfileConfig();
    config.baseJson = messageToProtoJson(UserBaseProfileSchema, profile);
    await config.save();
  }

  async clearCurrentUserProfile(): Promise<void> {
    this.profile = undefined;
    await getProfileConfig().reset();
  }
}
