import { clone, create } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { type ClubMemberGroup, ClubMemberGroupSchema } from '#/proto/gen/peltra/campaign_pb';
import {
  type ListClubMemberGroupsResponse_Item as GroupItem,
  ListClubMemberGroupsResponse_ItemSchema as GroupItemSchema,
} from '#/proto/gen/peltra/club_member_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { ManagedListViewModel } from '../../shared/managed/ManagedListViewModel';

const hint = '填写分组名称';

export class MemberGroupsViewModel extends ManagedListViewModel<GroupItem> {
  readonly findName = (groupId: string): string | undefined =>
    this.viewState.data?.items.find(({ group }) => group?.groupId === groupId)?.group?.name;

  /** Answers the new group, unless the person thinks better of it. */
  readonly createGroup = async (): Promise<ClubMemberGroup | undefined> => {
    const { clubId } = this;
    let created: ClubMemberGroup | undefined;
    const save = async (name: string) => {
      const call = peltraClient().callCreateClubMemberGroup({ name }, { clubId });
      const { state } = await awaitViewStateWithToast(wrapAsViewState(call), ({ group }) => {
        created = group;
        showTextToast('创建成功');
        this.putFirst(create(GroupItemSchema, { group }));
      });
      return state === 'success';
    };
    await showTextInputSheet('添加分组', { hint, save });
    return created;
  };

  readonly renameGroup = async (groupId: string): Promise<void> => {
    const { clubId } = this;
    const save = async (name: string) => {
      const renamed = create(ClubMemberGroupSchema, { groupId, name });
      const call = peltraClient().callUpdateClubMemberGroup({ groupId, name }, { clubId });
      const { state } = await awaitViewStateWithToast(wrapAsViewState(call), () =>
        this.editItems((item) =>
          item.group?.groupId === groupId
            ? Object.assign(clone(GroupItemSchema, item), { group: renamed })
            : item,
        ),
      );
      return state === 'success';
    };
    await showTextInputSheet('修改分组名', { hint, initialValue: this.findName(groupId), save });
  };

  readonly deleteGroup = async (groupId: string): Promise<void> => {
    const answer = await showConfirmDialog('是否删除分组', { message: '删除后，该分组无法恢复' });
    if (answer !== 'right') return;
    const { clubId } = this;
    const call = peltraClient().callDeleteClubMemberGroup({ groupId }, { clubId });
    const deletion = awaitViewStateWithToast(wrapAsViewState(call), () =>
      this.removeItems(({ group }) => group?.groupId === groupId),
    );
    await showLoadingWhile('删除中...', deletion);
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<GroupItem>> {
    const { clubId } = this;
    const request = { pagination: { cursor, limit } };
    const answer = await peltraClient().callListClubMemberGroups(request, { clubId });
    return { items: answer.items, nextCursor: answer.nextCursor, total: answer.totalCount };
  }

  private putFirst(item: GroupItem): void {
    const shown = this.viewState.data;
    if (!shown) return;
    const { items, total = 0 } = shown;
    this.setViewStateSuccess({ ...shown, items: [item, ...items], total: total + 1 });
  }
}
