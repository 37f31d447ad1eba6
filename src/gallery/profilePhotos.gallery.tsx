import { ProfilePhotoRow } from '#/profile/photos/ProfilePhotoRow';
import { registerService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { useSandboxLogin } from './sandboxSession';

registerService(UserProfileStore, {
  getCurrentUserProfile: () => undefined,
  setCurrentUserProfile: async () => {},
  clearCurrentUserProfile: async () => {},
});

function Photos() {
  return useSandboxLogin() && <ProfilePhotoRow images={[]} />;
}

export const examples = {
  'ProfilePhotoRow, kept by the sandbox': <Photos />,
};
