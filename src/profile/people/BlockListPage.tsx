/*
 * Shows the people whom the user has blocked, and refreshes the list when a change to a person is
 * announced, for example after an unblocking elsewhere.
 */
import { Page } from '#/widgets/controls/Page';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { BlockedPeopleList } from '../shared/BlockedPeopleList';
import { BlockListViewModel } from './BlockListViewModel';

export default function BlockListPage() {
  const model = usePageViewModel(() => new BlockListViewModel());
  useRefreshAfterChange('person', model.refresh);
  return (
    <Page title="我的黑名单">
      <BlockedPeopleList model={model} />
    </Page>
  );
}
