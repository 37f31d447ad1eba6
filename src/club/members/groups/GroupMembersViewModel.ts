/*
 * Pages through the members of one group and removes people from that group, not from the club. A
 * load that finds the group missing is kept apart from other failures: it sets a flag for the view
 * to react to, while other errors go to the base class.
 */
import { peltraClient } from '#/data/clients';
import { ApiCallError } from '#/data/errors';
import type { ListMembersOfClubMemberGroupResponse_Item as GroupMember } from '#/proto/gen/peltra/club_member_pb';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { ManagedListViewModel } from '../../shared/managed/ManagedListViewModel';

/** The members of one group of a club. */
export class GroupMembersViewModel extends ManagedListViewModel<GroupMember> {
  /** Somebody else has deleted the group. */
  isGone = false;

  constructor(
    clubId: string,
    readonly groupId: string,
  ) {
    // The group id is assigned only after this call returns, so nothing that the base constructor
    // runs may rely on it.
    super(clubId);
  }

  readonly removeMember = async ({ user }: GroupMember): Promise<void> => {
    const request = { groupId: this.groupId, userId: user?.id ?? '' };
    const removal = this.change(
      (options) => peltraClient().callRemoveUserFromClubMemberGroup(request, options),
      () => this.removeItems((member) => member.user?.id === user?.id),
    );
    await showLoadingWhile('移出中...', removal);
  };

  protected override handleLoadError(error: unknown): void {
    // Both conditions are needed: a network failure isn't an ApiCallError, and another status says
    // nothing about the group's existence.
    if (!(error instanceof ApiCallError && error.httpStatus === 404)) {
      super.handleLoadError(error);
      return;
    }
    showTextToast(error.message);
    // The base handler is skipped on this path, so the notification below is what lets views see
    // the flag.
    this.isGone = true;
    this.notify();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<GroupMember>> {
    const { clubId, groupId } = this;
    const request = { groupId, pagination: { cursor, limit } };
    // The group is named in the request, while the club travels in the call options.
    const answer = await peltraClient().callListMembersOfClubMemberGroup(request, { clubId });
    return { items: answer.items, nextCursor: answer.nextCursor, total: answer.totalCount };
  }
}
