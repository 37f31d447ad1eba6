/*
 * Shows the people a club has blocked, leaving loading and unblocking to a view model made from
 * the club id in the route arguments.
 */
import type { PageProps } from '#/navigation/routeDef';
import { BlockedPeopleList } from '#/profile/shared/BlockedPeopleList';
import { Page } from '#/widgets/controls/Page';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { ClubNameArgs } from '../routes';
import { ClubBlockListViewModel } from './ClubBlockListViewModel';

export default function ClubBlockListPage({ args }: PageProps<ClubNameArgs>) {
  const model = usePageViewModel(() => new ClubBlockListViewModel(args.clubID));
  return (
    <Page title={`黑名单·${args.clubName}`}>
      <BlockedPeopleList model={model} />
    </Page>
  );
}
