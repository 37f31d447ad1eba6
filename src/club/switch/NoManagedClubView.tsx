import { showCampaignsOfCity } from '#/feed/routes';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';

/** Shown on management pages when the user manages no club. */
export function NoManagedClubView() {
  return (
    <EmptyStateView
      title="没有管理的俱乐部"
      message="需要先成为俱乐部管理员哦～"
      buttonText="先去玩玩看"
      onAction={showCampaignsOfCity}
    />
  );
}
