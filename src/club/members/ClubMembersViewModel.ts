/*
 * Loads a club's members and lets managers edit remarks, remove others or leave the club
 * themselves. Successful edits and removals are applied to the loaded items, without fetching them
 * again. Removing oneself takes a different path from removing others, as it also ends the right
 * to see the management pages.
 */
import { clone } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import {
  type ListMembersOfClubResponse_Item as ClubMember,
  ListMembersOfClubResponse_ItemSchema as ClubMemberSchema,
} from '#/proto/gen/peltra/club_member_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { quitClub } from '../joining/membership';
import { returnToClubHome } from '../routes';
import { ManagedListViewModel } from '../shared/managed/ManagedListViewModel';

/**
 * Used both as the input's limit and in its hint, so the two can't disagree.
 */
const maxRemarkLength = 20;

export class ClubMembersViewModel extends ManagedListViewModel<ClubMember> {
  readonly editRemark = async ({ clubMemberId, remark }: ClubMember): Promise<void> => {
    await showTextInputSheet('备注成员信息', {
      hint: `点击填写备注（${maxRemarkLength}字以内）`,
      maxLength: maxRemarkLength,
      initialValue: remark,
      // The sheet gets the boolean from saveRemark, which tells it whether the remark was saved.
      save: (text) => this.saveRemark(clubMemberId, text),
    });
  };

  readonly isOwn = ({ user }: ClubMember): boolean =>
    user?.id === getService(UserProfileStore).getCurrentUserProfile()?.id;

  /** A founder can't leave their own club. */
  readonly canRemove = (member: ClubMember): boolean => {
    // Other members can be removed whatever the user's role. The role counts only for the user's
    // own row: BOSS gives false, another role gives true. If the club isn't among the managed
    // ones, the role is undefined and the answer is true as well.
    const { managedClubs } = getService(UserStateService);
    const role = managedClubs.getValue().find(({ clubId }) => clubId === this.clubId)?.role;
    return !this.isOwn(member) || role !== ClubStuffRole.BOSS;
  };

  readonly removeMember = async (member: ClubMember): Promise<void> => {
    // Must come first: the user's own row goes through quitting, not through the kick request and
    // its dialog about somebody else.
    if (this.isOwn(member)) return this.leaveClub();
    const { user } = member;
    const answer = await showConfirmDialog('确定将TA从俱乐部中移出吗');
    // The user is an optional message field, and without it there is no id to send.
    if (answer !== 'right' || !user) return;
    const removal = this.change(
      (options) => peltraClient().callClubKickedUser({ userId: user.id }, options),
      () => this.removeItems((one) => one.user?.id === user.id),
    );
    await showLoadingWhile('移出中...', removal);
  };

  /** The only way for managers to leave: the club's home shows them a manage button instead of the leave button. */
  private async leaveClub(): Promise<void> {
    // The user no longer manages the club, so close its management pages.
    if (await quitClub(this.clubId)) await returnToClubHome(this.clubId);
    else await this.refresh();
  }

  /**
   * The club id goes into the request and into the call options. The total comes from the server,
   * so it can exceed the number of items loaded so far.
   */
  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<ClubMember>> {
    const { clubId } = this;
    const request = { clubId, pagination: { cursor, limit } };
    const { items, nextCursor, totalCount } = await peltraClient().callListMembersOfClub(request, {
      clubId,
    });
    return { items, nextCursor, total: totalCount };
  }

  /**
   * On success only the matching member is replaced, by a clone with the new remark; the others
   * keep their identity. Changing the member in place would leave its row with the same object as
   * before, so a comparison by reference would miss the edit.
   */
  private saveRemark(clubMemberId: string, remark: string): Promise<boolean> {
    return this.change(
      (options) => peltraClient().callUpsertClubMemberRemark({ clubMemberId, remark }, options),
      () =>
        this.editItems((member) =>
          member.clubMemberId === clubMemberId
            ? Object.assign(clone(ClubMemberSchema, member), { remark })
            : member,
        ),
    );
  }
}
