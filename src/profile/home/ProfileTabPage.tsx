import { useEffect } from 'react';
import { showProfessionalExpiringIfDue } from '#/club/routes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { ProfileView } from './ProfileView';

/** The own profile as a tab of the main page. */
export default function ProfileTabPage() {
  const user = getService(UserProfileStore).getCurrentUserProfile();
  useEffect(() => void showProfessionalExpiringIfDue(), []);
  return <ProfileView userId={user?.id ?? ''} preview={user} isTab />;
}
