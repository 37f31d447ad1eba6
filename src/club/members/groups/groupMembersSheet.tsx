/*
 * Shows the members of one group in a sheet, with a panel to add more and, in editing mode, a
 * button on each row to remove one. `showGroupMembersSheet` stays pending while the sheet is open
 * and refreshes the list of groups afterwards. The sheet works with two view models: `groups`
 * comes from the caller and serves the title, while the members have a model of their own.
 */
import { useEffect } from 'react';
import { usePageVisibility } from '#/navigation/pageHooks';
import type { ListMembersOfClubMemberGroupResponse_Item as GroupMember } from '#/proto/gen/peltra/club_member_pb';
import { AppButton } from '#/widgets/controls/AppButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { ValueSheet } from '#/widgets/sheet/ValueSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import {
  usePageViewModel,
  useRefreshAfterChange,
  useViewModelValue,
} from '#/widgets/viewModel/hooks';
import { AddPanel } from '../../shared/managed/AddPanel';
import { ManagedListHeading } from '../../shared/managed/ManagedListHeading';
import { ClubPeopleSkeleton } from '../../shared/people/ClubPersonRow';
import { GroupMemberRow, getMemberKey } from './GroupMemberRow';
import { GroupMembersViewModel } from './GroupMembersViewModel';
import { GroupTitle } from './GroupTitle';
import styles from './groups.module.css';
import type { MemberGroupsViewModel } from './MemberGroupsViewModel';
import { showMemberPicker } from './memberPicker';

/** Edits the members of a group. Saves each change at once, and refreshes the list of groups when it closes. */
export async function showGroupMembersSheet(
  groups: MemberGroupsViewModel,
  groupId: string,
): Promise<void> {
  // The refresh must wait for the sheet to close. This way any number of edits costs one reload of
  // the groups at this point.
  await pushSheet(<GroupMembersSheet groups={groups} groupId={groupId} />);
  await groups.refresh();
}

interface GroupMembersSheetProps {
  groups: MemberGroupsViewModel;
  groupId: string;
}

function GroupMembersSheet({ groups, groupId }: GroupMembersSheetProps) {
  const { clubId } = groups;
  // Built from the club of `groups` and the given group, so both models are about the same club.
  const model = usePageViewModel(() => new GroupMembersViewModel(clubId, groupId));
  const { isGone } = model;
  // The sheet closes without a value: the caller only waits for the end and reads the outcome from
  // the backend.
  const close = useAnswer<never>();
  // The sheets above add members and rename the group, which each member's row names.
  useRefreshAfterChange('club', model.refresh, usePageVisibility());
  // When the model reports that the group is gone, there is nothing left to edit and the sheet
  // closes by itself. This happens in an effect because closing changes state outside this
  // component, which mustn't happen while React renders it.
  useEffect(() => {
    if (isGone) close();
  }, [isGone, close]);

  // The picker gets only the two ids and no model. Its additions reach this list through the
  // refresh after a change to the club, not through a callback.
  return (
    <ValueSheet
      title={<GroupTitle groups={groups} groupId={groupId} />}
      next={
        <AppButton kind="primary" onClick={() => close()}>
          确定
        </AppButton>
      }
    >
      <div className={styles.sheet}>
        <AddPanel action="新增组员" onAdd={() => showMemberPicker({ clubId, groupId })} />
        <ManagedListHeading title="组员" model={model} />
        <PagedItemList
          model={model}
          row={MemberRow}
          getKey={getMemberKey}
          loading={<ClubPeopleSkeleton />}
          empty={
            <EmptyStateView
              title="该分组还没有组员"
              message="去添加组员吧，不同组可重复添加相同成员~"
            />
          }
        />
      </div>
    </ValueSheet>
  );
}

function MemberRow({ item, model }: RowProps<GroupMember, GroupMembersViewModel>) {
  // Selected from the model in each row, so that a row follows the editing mode even when its own
  // item stays the same.
  const isEditing = useViewModelValue(model, (members) => members.isEditing);
  // Outside the editing mode this is `false`, which React renders as nothing.
  const actions = isEditing && (
    <PillButton size="small" tone="plain" onClick={() => model.removeMember(item)}>
      移除本组
    </PillButton>
  );
  return <GroupMemberRow member={item} actions={actions} />;
}
