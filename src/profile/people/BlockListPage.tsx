import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { Page } from '#/widgets/controls/Page';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { UserListSkeleton, UserListTile } from '../shared/UserListTile';
import { BlockListViewModel } from './BlockListViewModel';

export default function BlockListPage() {
  const model = usePageViewModel(() => new BlockListViewModel());
  useRefreshAfterChange('person', model.refresh);
  return (
    <Page title="我的黑名单">
      <RefreshableListView onRefresh={model.refresh}>
        <PagedItemList
          model={model}
          row={BlockedRow}
          getKey={getPersonId}
          loading={<UserListSkeleton isRemovable />}
          empty={<EmptyStateView title="这里还没有人" message="Peltra真好，一个讨厌的人都没有" />}
        />
      </RefreshableListView>
    </Page>
  );
}

const getPersonId = ({ id }: UserBaseProfile) => id;

function BlockedRow({ item, model }: RowProps<UserBaseProfile, BlockListViewModel>) {
  return <UserListTile user={item} onRemove={model.unblock} />;
}
