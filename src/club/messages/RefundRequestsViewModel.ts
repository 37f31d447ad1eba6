/*
 * Lists a club's pending refund requests and sends the staff's decision on them. Agreeing answers
 * at once and refusing first asks for a reason; both go through answer, which removes the record
 * on success, announces the change to the order and the campaign, and calls onAnswered. Without
 * success it refreshes the list and judges from the new rows whether the request is still open.
 */
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import type { ParticipatedRecord } from '#/proto/gen/peltra/participant_pb';
import { tellChange } from '#/services/changes';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { RequestListViewModel } from './RequestListViewModel';

interface Answer {
  agree: boolean;
  reason?: string;
}

/** The open refund requests of a club's participants. */
export class RefundRequestsViewModel extends RequestListViewModel<ParticipatedRecord> {
  constructor(
    private readonly clubId: string,
    private readonly onAnswered: () => unknown,
  ) {
    super();
  }

  readonly agree = (record: ParticipatedRecord) => this.answer(record, { agree: true });

  /**
   * Unlike the sheet for rejected applications, this one does not set canBeEmpty, as a refusal
   * needs a reason.
   */
  readonly refuse = (record: ParticipatedRecord) =>
    showTextInputSheet('拒绝退票', {
      hint: '填写具体拒绝理由，限 40字（必填）',
      saveText: '确定',
      maxLength: 40,
      isLong: true,
      save: (reason) => this.answer(record, { agree: false, reason }),
    });

  protected async fetchPage(
    cursor: string,
    limit: number,
  ): Promise<FetchedPage<ParticipatedRecord>> {
    const request = { clubId: this.clubId, pagination: { cursor, limit } };
    const { records, nextCursor } =
      await peltraClient().callListPendingParticipatedRecords(request);
    return { items: records, nextCursor };
  }

  /** Resolves with true when the request no longer needs an answer. */
  private async answer(record: ParticipatedRecord, answer: Answer): Promise<boolean> {
    const { id, requestInfo, postInfo } = record;
    const isSame = (one: ParticipatedRecord) => one.id === id;
    const call = peltraClient().callProcessRefundByParticipatedRecordResponse(
      { participatedRecordId: id, ...answer },
      { clubId: this.clubId, timeoutMs: onceOnlyTimeoutMs },
    );
    const answering = awaitViewStateWithToast(wrapAsViewState(call), () => {
      if (answer.agree) showTextToast('退票成功~');
      this.removeItems(isSame);
    });
    const { state } = await showLoadingWhile('处理中...', answering);
    // These run after a failure too, since the refund may have gone through although its answer
    // got lost. A record without order or post info reports an empty id.
    tellChange('order', requestInfo?.orderId ?? '');
    tellChange('campaign', postInfo?.postId ?? '');
    // Not awaited, so a promise from the callback does not delay the result.
    void this.onAnswered();
    if (state === 'success') return true;
    // Another member of the staff may have answered first, or the answer was lost.
    await this.refresh();
    // Absence counts only when no more pages follow. With hasMore true the record could sit
    // further down, so the result is false even if no loaded row matches.
    return !this.hasMore && !this.viewState.data?.items.some(isSame);
  }
}
