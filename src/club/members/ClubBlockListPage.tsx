import type { PageProps } from '#/navigation/routeDef';
import { UserListSkeleton, UserListTile } from '#/profile/shared/UserListTile';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { Page } from '#/widgets/controls/Page';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { ClubNameArgs } from '../routes';
import { ClubBlockListViewModel } from './ClubBlockListViewModel';

export default function ClubBlockListPage({ args }: PageProps<ClubNameArgs>) {
  const model = usePageViewModel(() => new ClubBlockListViewModel(args.clubID));
  return (
    <Page title={`黑名单·${args.clubName}`}>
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

function BlockedRow({ item, model }: RowProps<UserBaseProfile, ClubBlockListViewModel>) {
  return <UserListTile user={item} onRemove={model.unblock} />;
}
