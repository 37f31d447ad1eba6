import { useEffect, useState } from 'react';
import { ProfilePhotoRow } from '#/profile/photos/ProfilePhotoRow';
import { registerService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { logInToSandbox } from './sandboxSession';

registerService(UserProfileStore, {
  getCurrentUserProfile: () => undefined,
  setCurrentUserProfile: async () => {},
  clearCurrentUserProfile: async () => {},
});

function Photos() {
  const [isLoggedIn, setIsLoggedIn] = useState(false);
  useEffect(() => {
    logInToSandbox().then(() => setIsLoggedIn(true));
  }, []);
  return isLoggedIn && <ProfilePhotoRow images={[]} />;
}

export const examples = {
  'ProfilePhotoRow, kept by the sandbox': <Photos />,
};
