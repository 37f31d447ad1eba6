/*
 * Loads the staff of a club for one role and removes them after a confirmation. The role given to
 * the constructor selects the warning text and goes into both the list request and the removal.
 */
import { peltraClient } from '#/data/clients';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { ClubStuff } from '#/proto/gen/peltra/club_stuff_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { ManagedListViewModel } from '../../shared/managed/ManagedListViewModel';

/**
 * Narrower than the whole enum, so `warnings` must have a text for each permitted role and the
 * lookup can't miss.
 */
type StaffRole = ClubStuffRole.COACH | ClubStuffRole.MANAGER;

const warnings: Record<StaffRole, { title: string; message: string }> = {
  [ClubStuffRole.COACH]: {
    title: '确定要移除该教练吗？',
    message: '移除后，俱乐部主页、活动详情页等场景，不会再展示该教练信息～',
  },
  [ClubStuffRole.MANAGER]: {
    title: '确定移出管理员',
    message: '移出管理员后，TA将失去俱乐部管理权限，确定移除？',
  },
};

/** The staff of a club with one role. The backend returns them in one page. */
export class ClubStaffViewModel extends ManagedListViewModel<ClubStuff> {
  constructor(
    clubId: string,
    private readonly role: StaffRole,
  ) {
    super(clubId);
  }

  readonly removeStaff = async ({ userId }: ClubStuff): Promise<void> => {
    const { role } = this;
    const { title, message } = warnings[role];
    if ((await showConfirmDialog(title, { message })) !== 'right') return;
    // The request names user and role, but the list is filtered by user alone, since it was
    // requested for just this role.
    const removal = this.change(
      (options) => peltraClient().callRemoveClubStuff({ stuffId: userId, role }, options),
      () => this.removeItems((staff) => staff.userId === userId),
    );
    await showLoadingWhile('移除中...', removal);
  };

  protected async fetchPage(): Promise<FetchedPage<ClubStuff>> {
    const { clubId, role } = this;
    const request = { clubId, role };
    const { clubStuffs: items } = await peltraClient().callListClubStuffs(request, { clubId });
    // The empty cursor marks the end of the list. The total is simply the number of items, for
    // example 3 for three entries.
    return { items, nextCursor: '', total: items.length };
  }
}
