/*
 * Shows the managers of a club as a list of people and lets the user invite or remove them. It
 * shares `StaffPage` and `ClubStaffViewModel` with other staff and differs in the role, the texts
 * and the row.
 */
import { create } from '@bufbuild/protobuf';
import type { PageProps } from '#/navigation/routeDef';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { ClubStuff } from '#/proto/gen/peltra/club_stuff_pb';
import { UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import type { RowProps } from '#/widgets/list/ItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel, useViewModelValue } from '#/widgets/viewModel/hooks';
import type { ClubArgs } from '../../routes';
import { ClubPeopleSkeleton, ClubPersonRow } from '../../shared/people/ClubPersonRow';
import { inviteManager } from '../invitations';
import { ClubStaffViewModel } from './ClubStaffViewModel';
import { StaffPage } from './StaffPage';
import styles from './staff.module.css';

export default function ClubManagersPage({ args }: PageProps<ClubArgs>) {
  // Created for the manager role, so a removal from this page names that role and shows the
  // warning about lost permissions.
  const model = usePageViewModel(() => new ClubStaffViewModel(args.clubID, ClubStuffRole.MANAGER));
  return (
    <StaffPage
      model={model}
      title="添加管理员"
      tip="Tips：邀请好友成为管理员，帮你管理活动成员"
      action="邀请管理员"
      onInvite={() => inviteManager(args)}
      heading="俱乐部管理员"
      row={ManagerRow}
      loading={<ClubPeopleSkeleton />}
      empty={<EmptyStateView title="还没有管理员" message="快去邀请管理员吧~" />}
    />
  );
}

function ManagerRow({ item, model }: RowProps<ClubStuff, ClubStaffViewModel>) {
  // The row observes this one value, so the buttons appear and vanish with the editing mode
  // without new items.
  const isEditing = useViewModelValue(model, (managers) => managers.isEditing);
  const actions = isEditing && (
    <PillButton size="small" tone="plain" onClick={() => model.removeStaff(item)}>
      移出
    </PillButton>
  );
  // `ClubPersonRow` expects a profile, not a staff entry, hence the conversion. The label isn't
  // part of the profile and is passed as a child.
  return (
    <ClubPersonRow person={toPerson(item)} actions={actions}>
      <p className={styles.label}>{item.professionInfo?.label}</p>
    </ClubPersonRow>
  );
}

/**
 * The profile calls the user's id `id`, while a staff entry calls it `userId`. As a constant this
 * isn't usable before the module has been evaluated, which is fine because rows render later.
 */
const toPerson = ({ userId: id, nickname, gender, avatarUrl }: ClubStuff) =>
  create(UserBaseProfileSchema, { id, nickname, gender, avatarUrl });
