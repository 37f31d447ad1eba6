/*
 * Opens the profile for the user id in the route, or says that nobody was found when the id is
 * missing or empty.
 */
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import type { ProfilePageRouteArgs } from '../routes';
import { ProfileView } from './ProfileView';

export default function ProfilePage({
  args: { userId, preview },
}: PageProps<ProfilePageRouteArgs>) {
  if (userId) return <ProfileView userId={userId} preview={preview} />;
  return (
    <Page>
      <EmptyStateView title="没有找到这个人" />
    </Page>
  );
}
