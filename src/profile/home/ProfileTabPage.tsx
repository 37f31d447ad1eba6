import { useEffect } from 'react';
import { showProfessionalExpiringIfDue } from '#/club/routes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { ProfileView } from './ProfileView';

/** One's own page, on the main page. */
export default function ProfileTabPage() {
  const { id = '' } = getService(UserProfileStore).getCurrentUserProfile() ?? {};
  useEffect(() => void showProfessionalExpiringIfDue(), []);
  return <ProfileView userId={id} isTab />;
}
