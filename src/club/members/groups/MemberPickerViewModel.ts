/*
 * Loads a club's members page by page for one group and collects the chosen ids until a single
 * request adds them all. The choice is kept apart from the loaded pages, so loading more pages or
 * refreshing doesn't clear it here.
 */
import { peltraClient } from '#/data/clients';
import type { ListMembersOfClubMemberGroupResponse_Item as GroupMember } from '#/proto/gen/peltra/club_member_pb';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { changeClub } from '../../shared/changeClub';

/** All members of a club, to select some for a group. */
export class MemberPickerViewModel extends CursorPagedViewModel<GroupMember> {
  private readonly chosenIds = new Set<string>();

  constructor(
    private readonly clubId: string,
    private readonly groupId: string,
  ) {
    super();
  }

  get hasChosen(): boolean {
    return this.chosenIds.size > 0;
  }

  isChosen(userId: string): boolean {
    return this.chosenIds.has(userId);
  }

  /**
   * The set isn't part of the view state, so the observers must be notified by hand. Choosing the
   * same member twice changes nothing in the set.
   */
  choose(userId: string, isChosen: boolean): void {
    if (isChosen) this.chosenIds.add(userId);
    else this.chosenIds.delete(userId);
    this.notify();
  }

  /** Resolves with false after a failure: the user may retry. */
  readonly addChosen = async (): Promise<boolean> => {
    // An empty choice counts as done: the caller gets true and no request is sent.
    if (this.chosenIds.size === 0) return true;
    const { clubId, groupId } = this;
    // The ids are copied here, so a choice made while the request runs isn't part of it.
    const request = { groupId, userIds: [...this.chosenIds] };
    const adding = changeClub(clubId, (options) =>
      peltraClient().callAddUsersToClubMemberGroup(request, options),
    );
    const hasAdded = await showLoadingWhile('添加中...', adding);
    // Not awaited, so the caller learns of the failure without waiting for the reload. The chosen
    // ids stay in place for a retry.
    if (!hasAdded) void this.refresh();
    return hasAdded;
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<GroupMember>> {
    const { clubId, groupId: targetGroupId } = this;
    const request = { targetGroupId, pagination: { cursor, limit } };
    const answer = await peltraClient().callListMembersOfClubMemberGroup(request, { clubId });
    // Members who are not in the group yet come first.
    const items = answer.items.toSorted((a, b) => Number(a.inGroup) - Number(b.inGroup));
    // The sort covers one page only and is stable: for `inGroup` values true, false, false the
    // keys are 1, 0, 0, so the first member moves to the end and the other two keep their order.
    return { items, nextCursor: answer.nextCursor };
  }
}
