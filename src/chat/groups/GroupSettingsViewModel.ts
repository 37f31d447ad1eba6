/*
 * Loads a party's group chat with its first members, and carries out the actions on it: load the
 * rest, remove a member, dissolve, leave. Loading goes from the conversation id to the chat group,
 * from its attribute to the party id, and from there to the member pages. The actions ask first
 * where they are destructive, then go through `run`, which reports failures. Since a failed call
 * may still have taken effect, the changing actions ask the server for the actual state before
 * they give up. A chat listener sets `isGone` meanwhile.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { base64Decode } from '@bufbuild/protobuf/wire';
import { partnerClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import type { ChatListener } from '#/platform/chat/chatClient';
import { GroupExtendAttrSchema } from '#/proto/gen/im_pb';
import {
  type GetPartyResponse,
  type ListAttendeesResponse_Item,
  StatusOfPartner,
} from '#/proto/gen/partner_pb';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { unwrapChatResult } from '../shared/chatAnswers';
import { stripConversationPrefix } from '../shared/conversationIds';

export interface GroupMember {
  userId: string;
  imId: string;
  nickname: string;
  avatarUrl: string;
  /**
   * Needed to remove the member. It is empty if the server sent no attendee, and then
   * `removeMember` does nothing.
   */
  attendeeId: string;
}

export interface GroupSettings {
  partyId: string;
  ownImId: string;
  ownerImId: string;
  /** The party has ended: the chat is read-only. */
  isDismissed: boolean;
  members: GroupMember[];
  /** The cursor of the next page of members. */
  nextCursor: string;
}

const firstPageSize = 10;
const furtherPageSize = 50;
/**
 * Passed with the three calls that change something. The reads go without it.
 */
const callOptions = { timeoutMs: onceOnlyTimeoutMs };

/** The settings of a party's group chat: its members, and how to leave it. */
export class GroupSettingsViewModel extends PagedListViewModel<GroupSettings> {
  /** The user was removed, or the group was deleted. */
  isGone = false;

  constructor(private readonly conversationId: string) {
    super();
  }

  override onStart(): void {
    super.onStart();
    // The failure is shown by `load`, which opens the same chat.
    this.followGroup().catch(() => {});
  }

  readonly showAllMembers = async (): Promise<void> => {
    await run('加载中…', this.loadOtherMembers());
  };

  readonly removeMember = async ({ attendeeId }: GroupMember): Promise<void> => {
    // The member is checked before the dialog opens, so nobody confirms a removal that can't be
    // sent.
    if (!attendeeId || (await showConfirmDialog('确定将TA移出群聊吗？')) !== 'right') return;
    if (await run('移出群聊中…', this.kickOut(attendeeId))) showTextToast('已移除成功');
  };

  /** Resolves with true when the party has ended. */
  readonly endParty = async ({ partyId }: GroupSettings): Promise<boolean> => {
    const answer = await showConfirmDialog('确定解散大家吗？', {
      message: '解散后仅可查看群聊信息，无法继续聊天、位置共享等操作~',
    });
    if (answer !== 'right') return false;
    // The request starts on this line, not inside `run`, so it has to stay below the check of the
    // answer.
    const end = partnerClient().callEndParty({ partyId }, callOptions);
    const hasEnded = ({ party }: GetPartyResponse) =>
      party?.status === StatusOfPartner.STATUS_CLOSED;
    return run('解散群聊中…', settle(end, partyId, hasEnded));
  };

  /** Resolves with true when the user has left. */
  readonly leaveParty = async ({ partyId }: GroupSettings): Promise<boolean> => {
    const answer = await showConfirmDialog('确定退出群聊吗？', {
      message: '退出群聊将会删除本地的聊天消息',
    });
    return answer === 'right' && run('退出群聊中…', this.leave(partyId));
  };

  protected async load(): Promise<GroupSettings> {
    const client = await getService(ImService).openChat();
    const groupId = stripConversationPrefix(this.conversationId);
    const group = unwrapChatResult(await client.getGroup(groupId));
    // A missing group and an attribute without a readable party id end in the same error.
    const partyId = group && readPartyId(group.extendAttr);
    if (!partyId) throw new AppException('没有找到这个群聊');
    // A group in which everyone is muted counts as an ended party. The spread adds `members` and
    // `nextCursor`.
    return {
      partyId,
      ownImId: client.userId,
      ownerImId: group.ownerUserId,
      isDismissed: group.isAllMuted,
      ...(await listMembers(partyId, '', firstPageSize)),
    };
  }

  private async followGroup(): Promise<void> {
    const client = await getService(ImService).openChat();
    const leave = (groupId: string) => {
      // The listener is registered on the client, not on one group, so events of other groups must
      // be dropped.
      if (groupId !== stripConversationPrefix(this.conversationId)) return;
      this.isGone = true;
      this.notify();
    };
    const memberExited: ChatListener['memberExited'] = (groupId, member, operator) => {
      // Only an exit with an operator that concerns this user counts. Other members' exits change
      // nothing here.
      if (operator && member.userId === client.userId) leave(groupId);
    };
    this.track(client.addListener({ groupGone: leave, memberExited }));
  }

  /** After a failure, a retry continues from the last loaded page. */
  private async loadOtherMembers(): Promise<void> {
    let shown = this.viewState.data;
    // An empty cursor marks the last page, so calling this with everything loaded sends no
    // request.
    while (shown?.nextCursor) {
      const page = await listMembers(shown.partyId, shown.nextCursor, furtherPageSize);
      // A member may have been removed meanwhile.
      const { members } = this.viewState.data ?? shown;
      // `page` supplies the new cursor, while its members are appended to the current ones. If one
      // of 10 members is removed while a page of 50 is loading, 59 are shown and the removed one
      // does not return.
      shown = { ...shown, ...page, members: [...members, ...page.members] };
      // Published after every page, so a later failure keeps what has arrived together with its
      // cursor.
      this.setViewStateSuccess(shown);
    }
  }

  private async kickOut(attendeeId: string): Promise<void> {
    const isOther = (member: GroupMember) => member.attendeeId !== attendeeId;
    try {
      await partnerClient().callKickOutAttendee({ attendeeId, banUser: false }, callOptions);
    } catch (error) {
      // Reload also after a failure: the answer may have been lost, or the member has left.
      await this.reloadMembers();
      // `every` is true when the member is no longer in the list, and the removal then counts as
      // done. This needs the complete list, which is why `reloadMembers` runs through to the last
      // page. Without data the error is thrown too.
      if (!this.viewState.data?.members.every(isOther)) throw error;
    }
    const shown = this.viewState.data;
    // After a plain success this takes out the row without a reload. After the recovery above it
    // finds nothing more to remove.
    if (shown) this.setViewStateSuccess({ ...shown, members: shown.members.filter(isOther) });
  }

  private async reloadMembers(): Promise<void> {
    const shown = this.viewState.data;
    if (!shown) return;
    const page = await listMembers(shown.partyId, '', furtherPageSize);
    // Replaces the old list with the first 50 members and their cursor, from which
    // `loadOtherMembers` goes on.
    this.setViewStateSuccess({ ...shown, ...page });
    await this.loadOtherMembers();
  }

  private async leave(partyId: string): Promise<void> {
    const leave = partnerClient().callLeaveParty({ partyId }, callOptions);
    // An answer without an attendee shows that the user is no longer in the party. The local
    // messages are deleted only after this line, so a failed attempt to leave keeps them.
    await settle(leave, partyId, ({ attendee }) => !attendee);
    const client = await getService(ImService).openChat();
    await client.deleteConversation(this.conversationId);
  }
}

/** After a failed call, checks whether it took effect all the same: the answer may have been lost. */
async function settle(
  change: Promise<unknown>,
  partyId: string,
  isDone: (answer: GetPartyResponse) => boolean,
): Promise<void> {
  try {
    await change;
  } catch (error) {
    // If this query fails as well, its error replaces the first one.
    if (!isDone(await partnerClient().callGetParty({ partyId }))) throw error;
  }
}

/** Shows a failure as a toast. Resolves with true after a success. */
async function run(message: string, action: Promise<unknown>): Promise<boolean> {
  const { state } = await awaitViewStateWithToast(
    showLoadingWhile(message, wrapAsViewState(action)),
  );
  return state === 'success';
}

async function listMembers(partyId: string, cursor: string, limit: number) {
  const request = { partyId, pagination: { cursor, limit } };
  const { items, nextCursor } = await partnerClient().callListAttendees(request);
  return { members: items.map(toGroupMember), nextCursor };
}

/**
 * The profile takes precedence over the attendee's user. `||` also passes over empty strings,
 * which `??` would keep.
 */
function toGroupMember({ attendee, profile }: ListAttendeesResponse_Item): GroupMember {
  const user = attendee?.user;
  return {
    userId: profile?.userId || user?.id || '',
    imId: profile?.imId || user?.imId || '',
    nickname: profile?.nickname || user?.nickname || '',
    avatarUrl: user?.avatarUrl ?? '',
    attendeeId: attendee?.id ?? '',
  };
}

/**
 * Returns an empty string instead of throwing, so a group with an undecodable attribute is
 * reported as not found by `load`.
 */
function readPartyId(extendAttr: string): string {
  try {
    const { choice } = fromBinary(GroupExtendAttrSchema, base64Decode(extendAttr)).entityRef ?? {};
    return choice?.value ?? '';
  } catch (error) {
    console.debug('a group without a party:', error);
    return '';
  }
}
