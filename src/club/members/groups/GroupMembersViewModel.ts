import { peltraClient } from '#/data/clients';
import type { ListMembersOfClubMemberGroupResponse_Item as GroupMember } from '#/proto/gen/peltra/club_member_pb';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { ManagedListViewModel } from '../../shared/managed/ManagedListViewModel';

/** The members of one group of a club. */
export class GroupMembersViewModel extends ManagedListViewModel<GroupMember> {
  constructor(
    clubId: string,
    readonly groupId: string,
  ) {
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

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<GroupMember>> {
    const { clubId, groupId } = this;
    const request = { groupId, pagination: { cursor, limit } };
    const answer = await peltraClient().callListMembersOfClubMemberGroup(request, { clubId });
    return { items: answer.items, nextCursor: answer.nextCursor, total: answer.totalCount };
  }
}
