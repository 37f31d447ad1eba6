/*
 * Keeps the paged list of a club's member groups and creates, renames and deletes groups in it.
 * Each command asks the user first, then gives the inherited `change` a request and a callback
 * that edits the loaded items, so no command reloads the list itself. Creation needs the most
 * care: a name whose request failed without a refusal stays in `unansweredName`, and the next
 * attempt with that name searches the pages before it creates anything.
 */
import { clone, create } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import type { RpcCallOptions } from '#/data/postRpc';
import { type ClubMemberGroup, ClubMemberGroupSchema } from '#/proto/gen/peltra/campaign_pb';
import {
  type ListClubMemberGroupsResponse_Item as GroupItem,
  ListClubMemberGroupsResponse_ItemSchema as GroupItemSchema,
} from '#/proto/gen/peltra/club_member_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { ManagedListViewModel } from '../../shared/managed/ManagedListViewModel';

const hint = '填写分组名称';

export class MemberGroupsViewModel extends ManagedListViewModel<GroupItem> {
  /** The name of a new group whose request got no answer. The group may exist. */
  private unansweredName: string | undefined;

  readonly findName = (groupId: string): string | undefined =>
    this.viewState.data?.items.find(({ group }) => group?.groupId === groupId)?.group?.name;

  /** Resolves with the new group, or with undefined if the user cancels. */
  readonly createGroup = async (): Promise<ClubMemberGroup | undefined> => {
    // Carries the group out of the callback below, because the sheet's own result isn't used. It
    // stays undefined if that callback never runs.
    let created: ClubMemberGroup | undefined;
    // The name is trimmed before it is compared or sent, so ' A ' and 'A' count as the same name
    // when a save is repeated after a lost answer.
    const save = (name: string) =>
      this.change(
        (options) => this.createOrFindGroup(name.trim(), options),
        (group) => {
          created = group;
          showTextToast('创建成功');
          this.putFirst(create(GroupItemSchema, { group }));
        },
      );
    await showTextInputSheet('添加分组', { hint, save });
    return created;
  };

  readonly renameGroup = async (groupId: string): Promise<void> => {
    const save = async (name: string) => {
      const renamed = create(ClubMemberGroupSchema, { groupId, name });
      // The item is cloned before its group is replaced: the old object stays untouched, and the
      // item's other fields are kept.
      const hasRenamed = await this.change(
        (options) => peltraClient().callUpdateClubMemberGroup({ groupId, name }, options),
        () =>
          this.editItems((item) =>
            item.group?.groupId === groupId
              ? Object.assign(clone(GroupItemSchema, item), { group: renamed })
              : item,
          ),
      );
      // Somebody else may have deleted the group: there is nothing left to rename.
      return hasRenamed || this.findName(groupId) === undefined;
    };
    await showTextInputSheet('修改分组名', { hint, initialValue: this.findName(groupId), save });
  };

  readonly deleteGroup = async (groupId: string): Promise<void> => {
    const answer = await showConfirmDialog('是否删除分组', { message: '删除后，该分组无法恢复' });
    // Only 'right' confirms. Every other answer leaves before a request exists.
    if (answer !== 'right') return;
    const deletion = this.change(
      (options) => peltraClient().callDeleteClubMemberGroup({ groupId }, options),
      () => this.removeItems(({ group }) => group?.groupId === groupId),
    );
    await showLoadingWhile('删除中...', deletion);
  };

  /**
   * Returns the page without touching the view state, so `findGroup` can walk through the pages
   * without disturbing the shown list.
   */
  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<GroupItem>> {
    const { clubId } = this;
    const request = { pagination: { cursor, limit } };
    const answer = await peltraClient().callListClubMemberGroups(request, { clubId });
    return { items: answer.items, nextCursor: answer.nextCursor, total: answer.totalCount };
  }

  /** Not idempotent, and the backend allows equal names: after a lost answer, look for the group first. */
  private async createOrFindGroup(
    name: string,
    options: RpcCallOptions,
  ): Promise<ClubMemberGroup | undefined> {
    // After a lost answer for 'A', saving 'A' again searches first, while saving 'B' creates at
    // once and forgets 'A'.
    const lostGroup = this.unansweredName === name ? await this.findGroup(name) : undefined;
    // Cleared only once the search is over: if `findGroup` throws, the name is still remembered
    // and the next attempt searches again.
    this.unansweredName = undefined;
    if (lostGroup) return lostGroup;
    try {
      return (await peltraClient().callCreateClubMemberGroup({ name }, options)).group;
    } catch (error) {
      // A refusal is an answer, so the name needn't be remembered. After any other error the
      // outcome is unknown. Both are rethrown, so the caller still sees the failure.
      if (!isRefusal(error)) this.unansweredName = name;
      throw error;
    }
  }

  private async findGroup(name: string): Promise<ClubMemberGroup | undefined> {
    let cursor = '';
    // The body must run once before the test, because the empty cursor that asks for the first
    // page is also the value that ends the loop.
    do {
      const { items, nextCursor } = await this.fetchPage(cursor, this.pageSize);
      const item = items.find(({ group }) => group?.name === name);
      if (item) return item.group;
      cursor = nextCursor;
    } while (cursor);
    return undefined;
  }

  private putFirst(item: GroupItem): void {
    const shown = this.viewState.data;
    // The list may have been refreshed after a lost answer and may already contain the group.
    if (!shown || this.findName(item.group?.groupId ?? '') !== undefined) return;
    // A missing total counts as 0. The total grows together with the items, for example from 12 to
    // 13, to keep the two in step without a reload.
    const { items, total = 0 } = shown;
    this.setViewStateSuccess({ ...shown, items: [item, ...items], total: total + 1 });
  }
}
