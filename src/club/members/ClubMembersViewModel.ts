import { clone } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import {
  type ListMembersOfClubResponse_Item as ClubMember,
  ListMembersOfClubResponse_ItemSchema as ClubMemberSchema,
} from '#/proto/gen/peltra/club_member_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { ManagedListViewModel } from '../shared/managed/ManagedListViewModel';

const longestRemark = 20;

export class ClubMembersViewModel extends ManagedListViewModel<ClubMember> {
  readonly editRemark = async ({ clubMemberId, remark }: ClubMember): Promise<void> => {
    await showTextInputSheet('备注成员信息', {
      hint: `点击填写备注（${longestRemark}字以内）`,
      maxLength: longestRemark,
      initialValue: remark,
      save: (text) => this.saveRemark(clubMemberId, text),
    });
  };

  readonly removeMember = async ({ user }: ClubMember): Promise<void> => {
    const answer = await showConfirmDialog('确定将TA从俱乐部中移出吗');
    if (answer !== 'right' || !user) return;
    const removal = this.change(
      (options) => peltraClient().callClubKickedUser({ userId: user.id }, options),
      () => this.removeItems((member) => member.user?.id === user.id),
    );
    await showLoadingWhile('移出中...', removal);
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<ClubMember>> {
    const { clubId } = this;
    const request = { clubId, pagination: { cursor, limit } };
    const { items, nextCursor, totalCount } = await peltraClient().callListMembersOfClub(request, {
      clubId,
    });
    return { items, nextCursor, total: totalCount };
  }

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
