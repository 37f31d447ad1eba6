import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { ListMembersOfClubMemberGroupResponse_Item as GroupMember } from '#/proto/gen/peltra/club_member_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';

/** All members of a club, to choose from for a group. */
export class MemberPickerViewModel extends CursorPagedViewModel<GroupMember> {
  private readonly chosenIds = new Set<string>();

  constructor(
    private readonly clubId: string,
    private readonly groupId: string,
  ) {
    super();
  }

  isChosen(userId: string): boolean {
    return this.chosenIds.has(userId);
  }

  choose(userId: string, isChosen: boolean): void {
    if (isChosen) this.chosenIds.add(userId);
    else this.chosenIds.delete(userId);
    this.notify();
  }

  /** Answers whether the group has new members, and nothing when the person may try again. */
  readonly addChosen = async (): Promise<boolean | undefined> => {
    if (this.chosenIds.size === 0) return false;
    const { clubId, groupId } = this;
    const request = { groupId, userIds: [...this.chosenIds] };
    const call = peltraClient().callAddUsersToClubMemberGroup(request, { clubId });
    const adding = awaitViewStateWithToast(wrapAsViewState(call));
    const { state } = await showLoadingWhile('添加中...', adding);
    return state === 'success' || undefined;
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<GroupMember>> {
    const { clubId, groupId: targetGroupId } = this;
    const request = { targetGroupId, pagination: { cursor, limit } };
    const answer = await peltraClient().callListMembersOfClubMemberGroup(request, { clubId });
    // Those who can be chosen come first.
    const items = answer.items.toSorted((a, b) => Number(a.inGroup) - Number(b.inGroup));
    return { items, nextCursor: answer.nextCursor };
  }
}
