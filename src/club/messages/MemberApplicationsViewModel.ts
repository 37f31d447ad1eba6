/*
 * Loads a club's membership applications page by page and sends the staff's answers to them.
 * Accepting answers at once, while rejecting first asks for an optional reason; both end in the
 * private answer method. That swaps the answered item for a changed copy instead of removing it,
 * and falls back to a refresh when the call brings no success. Reloading when the user returns to
 * the app comes from RequestListViewModel.
 */
import { clone } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import {
  ClubMemberState,
  type ListMembersOfClubResponse_Item,
  ListMembersOfClubResponse_ItemSchema,
} from '#/proto/gen/peltra/club_member_pb';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { changeClub } from '../shared/changeClub';
import { RequestListViewModel } from './RequestListViewModel';

export type Application = ListMembersOfClubResponse_Item;

/** The applications to a club, open and answered. */
export class MemberApplicationsViewModel extends RequestListViewModel<Application> {
  constructor(private readonly clubId: string) {
    super();
  }

  readonly accept = (application: Application) => this.answer(application, { agree: true });

  readonly reject = (application: Application) =>
    showTextInputSheet(`确定拒绝${application.user?.nickname ?? ''}加入俱乐部吗`, {
      hint: '填写拒绝理由可以让用户知道如何满足加入要求（40字以内，选填）',
      saveText: '确定',
      maxLength: 40,
      canBeEmpty: true,
      isLong: true,
      // The result of answer goes back to the sheet: true for a settled application, false when
      // that is not certain.
      save: (reason) => this.answer(application, { agree: false, reason }),
    });

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<Application>> {
    const request = { clubId: this.clubId, applying: true, pagination: { cursor, limit } };
    const { items, nextCursor } = await peltraClient().callListMembersOfClub(request);
    return { items, nextCursor };
  }

  /** Resolves with true when the application no longer needs an answer. */
  private async answer(
    { clubMemberId }: Application,
    answer: { agree: boolean; reason?: string },
  ): Promise<boolean> {
    const isSame = (one: Application) => one.clubMemberId === clubMemberId;
    const answering = changeClub(
      this.clubId,
      (options) => peltraClient().callClubApproveUserJoin({ clubMemberId, ...answer }, options),
      () => this.replaceItems(isSame, async (one) => toAnswered(one, answer)),
    );
    if (await showLoadingWhile('处理中...', answering)) return true;
    // Another member of the staff may have answered first, or the answer was lost.
    await this.refresh();
    const shown = this.viewState.data?.items.find(isSame);
    // Reloaded as JOINED or REJECTED gives true, still APPLYING gives false. An item absent from
    // the loaded rows also gives false, since it may be on a page that is not loaded yet.
    return shown !== undefined && shown.state !== ClubMemberState.APPLYING;
  }
}

/** Returns a changed copy, so that the item keeps its place in the list. */
function toAnswered(
  application: Application,
  { agree, reason = '' }: { agree: boolean; reason?: string },
): Application {
  // Changing the original would alter an object that the current view state still holds.
  const answered = clone(ListMembersOfClubResponse_ItemSchema, application);
  answered.state = agree ? ClubMemberState.JOINED : ClubMemberState.REJECTED;
  // Accepting passes no reason, which gives an empty text. A typed ' 满员 ' is kept as '满员'.
  answered.rejectReason = reason.trim();
  return answered;
}
