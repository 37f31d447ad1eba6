/*
 * Shows a paged, refreshable list of blocked people, with a skeleton while loading and a friendly
 * text when empty. The model supplies both the pages and the action behind each row's button.
 */
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import type { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { UserListSkeleton, UserListTile } from './UserListTile';

/**
 * Adds to the paging model the one action that the rows need.
 */
interface BlockListModel extends CursorPagedViewModel<UserBaseProfile> {
  readonly unblock: (person: UserBaseProfile) => unknown;
}

/** The people whom a user or a club has blocked, with buttons to unblock them. */
export function BlockedPeopleList({ model }: { model: BlockListModel }) {
  return (
    <RefreshableListView onRefresh={model.refresh}>
      <PagedItemList
        model={model}
        row={BlockedRow}
        getKey={getPersonId}
        loading={<UserListSkeleton isRemovable />}
        empty={<EmptyStateView title="这里还没有人" message="Peltra真好，一个讨厌的人都没有" />}
      />
    </RefreshableListView>
  );
}

const getPersonId = ({ id }: UserBaseProfile) => id;

/**
 * Gets the model through the row's props, so the component can live at module level and keep its
 * identity between renders of the list.
 */
function BlockedRow({ item, model }: RowProps<UserBaseProfile, BlockListModel>) {
  return <UserListTile user={item} onRemove={model.unblock} />;
}
