import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { ParticipatedRecord } from '#/proto/gen/peltra/participant_pb';
import { tellChange } from '#/services/changes';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';

interface Answer {
  agree: boolean;
  reason?: string;
}

/** The participants who want their money back, until the club has answered. */
export class RefundRequestsViewModel extends CursorPagedViewModel<ParticipatedRecord> {
  constructor(
    private readonly clubId: string,
    private readonly onAnswered: () => unknown,
  ) {
    super();
  }

  async agree(record: ParticipatedRecord): Promise<void> {
    if (await this.answer(record, { agree: true })) showTextToast('退票成功~');
  }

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

  private async answer(record: ParticipatedRecord, answer: Answer): Promise<boolean> {
    const { clubId } = this;
    const { id, requestInfo, postInfo } = record;
    const request = { participatedRecordId: id, ...answer };
    const call = peltraClient().callProcessRefundByParticipatedRecordResponse(request, { clubId });
    const answering = awaitViewStateWithToast(wrapAsViewState(call), () => {
      tellChange('order', requestInfo?.orderId ?? '');
      tellChange('campaign', postInfo?.postId ?? '');
      this.removeItems((one) => one.id === id);
    });
    const { state } = await showLoadingWhile('处理中...', answering);
    // Somebody else of the club may have been quicker.
    if (state === 'failed') void this.refresh();
    void this.onAnswered();
    return state === 'success';
  }
}
