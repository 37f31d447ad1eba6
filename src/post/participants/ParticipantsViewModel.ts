/*
 * Loads the people of one sign-up group and carries out the organiser's actions on them. Requests
 * name the club of the post, and their outcome is read from a view state instead of being caught.
 * Removal and reminder finish with a quiet reload, so the list follows the backend and is not
 * edited locally.
 */
import { peltraClient, questionnaireClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { downloadFile } from '#/platform/files/downloadFile';
import type { Post } from '#/proto/gen/peltra/campaign_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { openConfirmWithContent } from '../routes';
import {
  loadParticipants,
  type ParticipantListData,
  type ParticipantListItem,
} from './loadParticipants';
import { nameAnswersFile } from './nameAnswersFile';

const spreadsheetType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** The participants of one sign-up group, and its waiting list. */
export class ParticipantsViewModel extends PagedListViewModel<ParticipantListData> {
  constructor(
    readonly campaignId: string,
    readonly post: Post,
  ) {
    super();
  }

  protected load(): Promise<ParticipantListData> {
    return loadParticipants(this.campaignId, this.post.clubId);
  }

  /**
   * Opens the reason dialog, which in turn runs sendRemoval when the organiser confirms. A reason
   * made up of spaces is sent as an empty one.
   */
  readonly removeParticipant = ({ user }: ParticipantListItem) =>
    openConfirmWithContent({ remove: (reason) => this.sendRemoval(user.id, reason.trim()) });

  readonly remindToSignIn = async ({ user }: ParticipantListItem): Promise<void> => {
    const { campaignId, post } = this;
    const request = { campaignId, userId: user.id };
    const options = { clubId: post.clubId, timeoutMs: onceOnlyTimeoutMs };
    const call = peltraClient().callNotifyToSignIn(request, options);
    await awaitViewStateWithToast(wrapAsViewState(call), () => showTextToast('已提醒TA验票'));
    // Don't wait for it, so that the row accepts the next tap.
    void this.refreshQuietly();
  };

  /** Downloads everybody's answers as a spreadsheet. Returns false if that fails. */
  readonly exportAnswers = async (): Promise<boolean> => {
    const { questionnaireId, id: postId, clubId } = this.post;
    // The const assertion keeps the literal type 'post', which selects the variant of the choice;
    // a plain string type would not fit.
    const choice = { case: 'post' as const, value: { postId } };
    const call = questionnaireClient().callExportQuestionnaire(
      { questionnaireId, choice },
      { clubId },
    );
    const { data: answer } = await showLoadingWhile('下载保存中，请稍候', wrapAsViewState(call));
    // Covers two cases: a failed request, which leaves no data, and a response whose file has no
    // bytes.
    if (!answer?.data.length) {
      showTextToast('下载失败');
      return false;
    }
    // Narrows the type for the File constructor, which does not accept bytes over a shared buffer.
    // Nothing is converted at run time.
    const content = answer.data as Uint8Array<ArrayBuffer>;
    downloadFile(new File([content], nameAnswersFile(questionnaireId), { type: spreadsheetType }));
    showTextToast('保存成功！请前往文件管理器中查看');
    return true;
  };

  /** True once the person is removed, also after a lost response. */
  private async sendRemoval(userId: string, reason: string): Promise<boolean> {
    const { campaignId, post } = this;
    const call = peltraClient().callKickParticipant(
      { campaignId, userId, reason },
      { clubId: post.clubId, timeoutMs: onceOnlyTimeoutMs },
    );
    const removal = awaitViewStateWithToast(wrapAsViewState(call), () => showTextToast('移除成功'));
    const { state } = await showLoadingWhile('移出中...', removal);
    // Told even after a failure, since the backend may have removed the person although the
    // response got lost.
    tellChange('campaign', post.id);
    // Started for both outcomes. After a success the dialog need not wait for it.
    const refreshing = this.refreshQuietly();
    if (state === 'success') return true;
    // After a failure the reloaded list decides, so it must be there before the check. If the
    // person is gone, the result is true and the dialog closes; if they are still listed, it is
    // false and the organiser can retry.
    await refreshing;
    return !this.viewState.data?.items.some(({ user }) => user.id === userId);
  }
}
