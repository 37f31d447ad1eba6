/*
 * Lists a club's member groups as cards that open a sheet with their members. A new group can be
 * added from the empty state or from the end of the list, both through the same function. The view
 * model creates, renames and deletes; the cards only pass it the group's id, which they also hand
 * to the sheet and the title.
 */
import { Plus } from 'lucide-react';
import type { ListClubMemberGroupsResponse_Item as GroupItem } from '#/proto/gen/peltra/club_member_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { useViewModelValue } from '#/widgets/viewModel/hooks';
import { GroupTitle } from './GroupTitle';
import { showGroupMembersSheet } from './groupMembersSheet';
import styles from './groups.module.css';
import type { MemberGroupsViewModel } from './MemberGroupsViewModel';

/**
 * Shared by the real list and its skeleton, so the cards don't shift when the groups arrive.
 */
const cardGap = 12;

export function GroupList({ model }: { model: MemberGroupsViewModel }) {
  async function add() {
    const group = await model.createGroup();
    // A new group has no members yet, so the sheet for choosing them opens at once. When creating
    // ends without a group, as after a cancelled input, nothing opens.
    if (group) await showGroupMembersSheet(model, group.groupId);
  }

  return (
    <PagedItemList
      model={model}
      row={GroupCard}
      getKey={getGroupId}
      gap={cardGap}
      className={styles.list}
      loading={<GroupsSkeleton />}
      empty={
        <EmptyStateView
          title="还没有分组~"
          message="成员可以分组管理啦！分组支持设置专属活动/价格"
          buttonText="添加分组"
          onAction={add}
        />
      }
      end={
        <PillButton size="small" className={styles.add} onClick={add}>
          <Plus size={16} strokeWidth={2.5} aria-hidden />
          添加分组
        </PillButton>
      }
    />
  );
}

/**
 * The group is an optional message field, hence the empty fallback. The card uses this function
 * too, so its actions and its list key refer to the same id.
 */
const getGroupId = ({ group }: GroupItem) => group?.groupId ?? '';

function GroupCard({ item, model }: RowProps<GroupItem, MemberGroupsViewModel>) {
  const isEditing = useViewModelValue(model, (groups) => groups.isEditing);
  // The content is shown only for groups with members: a count of 3 gives "3人 | " and the content,
  // while 0 gives just "0人".
  const { memberCount, content } = item;
  const groupId = getGroupId(item);
  // The opening button is an empty sibling of the words and not a wrapper around the card, because
  // the title and the delete button are buttons too and HTML doesn't allow nesting them. Having no
  // text, it needs the label to be announced.
  return (
    <article className={styles.card}>
      <button
        type="button"
        className={styles.open}
        aria-label={`${item.group?.name}的组员`}
        onClick={() => showGroupMembersSheet(model, groupId)}
      />
      <div className={styles.words}>
        <GroupTitle groups={model} groupId={groupId} />
        <p>{memberCount > 0 ? `${memberCount}人 | ${content}` : '0人'}</p>
      </div>
      {isEditing && (
        <PillButton
          size="small"
          tone="plain"
          className={styles.delete}
          onClick={() => model.deleteGroup(groupId)}
        >
          删除分组
        </PillButton>
      )}
    </article>
  );
}

/**
 * Repeats the structure and styles of a real card five times, with one line for the title and one
 * for the member count.
 */
function GroupsSkeleton() {
  return (
    <Skeleton className={styles.list} count={5} gap={cardGap}>
      <div className={styles.card}>
        <div className={styles.words}>
          <SkeletonText width={96} />
          <SkeletonText width="70%" />
        </div>
      </div>
    </Skeleton>
  );
}
