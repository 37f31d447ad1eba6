/*
 * Lets the user tick club members in a sheet and adds the ticked ones to a group with one
 * confirmation. Rows write each tick straight to the view model, and the button sends the whole
 * choice. The sheet closes only after a success, so a failure leaves both the sheet and the ticks
 * for another try.
 */
import type { ListMembersOfClubMemberGroupResponse_Item as GroupMember } from '#/proto/gen/peltra/club_member_pb';
import { AppButton } from '#/widgets/controls/AppButton';
import { Checkbox } from '#/widgets/controls/Checkbox';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { ValueSheet } from '#/widgets/sheet/ValueSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel, useViewModelValue } from '#/widgets/viewModel/hooks';
import { ClubPeopleSkeleton } from '../../shared/people/ClubPersonRow';
import { GroupMemberRow, getMemberKey } from './GroupMemberRow';
import styles from './groups.module.css';
import { MemberPickerViewModel } from './MemberPickerViewModel';

interface MemberPickerProps {
  clubId: string;
  groupId: string;
}

/** Adds members of the club to a group. */
export const showMemberPicker = (props: MemberPickerProps) =>
  pushSheet<never>(<MemberPicker {...props} />);

function MemberPicker({ clubId, groupId }: MemberPickerProps) {
  const model = usePageViewModel(() => new MemberPickerViewModel(clubId, groupId));
  const close = useAnswer<never>();
  // `isAdding` comes from the same hook as the action, and both the guard and the inert list below
  // depend on it.
  const [confirm, isAdding] = useBusyAction(async () => {
    // `addChosen` also resolves with true when nobody is chosen, so the button then simply closes
    // the sheet.
    if (await model.addChosen()) close();
  });
  // Without a chosen member there is nothing to lose, so the guard depends on the choice and not
  // on the sheet merely being open.
  useUnsavedGuard(model.hasChosen, isAdding);
  const confirmButton = (
    <AppButton kind="primary" onClick={confirm}>
      确定
    </AppButton>
  );
  return (
    <ValueSheet title="新增组员" next={confirmButton}>
      {/* Disabled while adding: later choices would be lost. */}
      <div className={styles.sheet} inert={isAdding}>
        <PagedItemList
          model={model}
          row={ChoiceRow}
          getKey={getMemberKey}
          loading={<ClubPeopleSkeleton />}
          empty={<EmptyStateView title="还没有成员" message="空空如也，记得邀请伙伴加入～" />}
        />
      </div>
    </ValueSheet>
  );
}

function ChoiceRow({ item, model }: RowProps<GroupMember, MemberPickerViewModel>) {
  // The choice is stored under the same key that identifies the row in the list, so a tick belongs
  // to a member and not to a position. It survives a refresh that reorders the page.
  const id = getMemberKey(item);
  const isChosen = useViewModelValue(model, (members) => members.isChosen(id));
  // Members already in the group can't be ticked, which keeps them out of the request. The name
  // uses `||`, so an empty nickname falls back to the id and the checkbox still has a label.
  const checkbox = (
    <Checkbox
      name={item.user?.nickname || id}
      checked={isChosen}
      disabled={item.inGroup}
      onChange={(isNowChosen) => model.choose(id, isNowChosen)}
    />
  );
  return (
    <div className={styles.choice}>
      <GroupMemberRow member={item} actions={checkbox} />
    </div>
  );
}
