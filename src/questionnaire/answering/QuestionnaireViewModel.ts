/*
 * Loads a questionnaire together with its stored draft and merges the two, so that the user goes
 * on where they stopped. Each change, whether text, choice or image, runs through `changeAnswer`,
 * which edits a copy, publishes it as the new state and stores it as an unsubmitted draft. Uploads
 * add their images only when they have finished, to the answers of that moment. A submit sends the
 * answers if there is a participant, and otherwise just marks the draft as submitted.
 */
import { clone, create } from '@bufbuild/protobuf';
import { questionnaireClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { requestContext } from '#/data/requestContext';
import { describeRpcError, wrapAsViewState } from '#/data/viewState';
import { getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import type { MediaItem } from '#/platform/media/mediaItem';
import { type ObjectInfo, ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import {
  type Questionnaire,
  type QuestionnaireField,
  QuestionnaireSchema,
} from '#/proto/gen/questionnaire_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { pickMedia } from '#/widgets/upload/pickMedia';
import { uploadImageFile } from '#/widgets/upload/uploadMedia';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { QuestionnaireRouteArgs } from '../routes';
import { AnswerDraft } from '../shared/AnswerDraft';
import { sendAnswers } from '../shared/sendAnswers';
import { adoptAnswers } from './answers';

/**
 * In milliseconds: how long the success toast can be read before the submit resolves and the page
 * closes.
 */
const timeToReadSuccess = 500;

/** The questions with the user's answers, which are stored as a draft. */
export class QuestionnaireViewModel extends PagedListViewModel<Questionnaire> {
  isUploading = false;
  /** Stays true after a success, until the page has closed. */
  isSending = false;
  /**
   * Set by the first change and not reset, so that each later load prefers the answers on the
   * screen to the stored draft.
   */
  private hasChanges = false;
  private readonly draft: AnswerDraft;
  /**
   * One signal for the uploads of this page, aborted when the user leaves.
   */
  private readonly leaving = new AbortController();

  constructor(private readonly args: QuestionnaireRouteArgs) {
    super();
    this.draft = new AnswerDraft(args.questionnaireId, args.participantId);
    const { sessionEnd } = requestContext;
    this.track(() => {
      this.leaving.abort();
      // The end of a session has its own message.
      if (!this.isSending && !sessionEnd.aborted) void this.tellUnsubmitted();
    });
  }

  /** At the next visit, the draft looks like submitted answers. */
  private async tellUnsubmitted(): Promise<void> {
    // Looks at the stored draft instead of the state: without a draft, or with one that is marked
    // as submitted, there is nothing to tell.
    const kept = await this.draft.read();
    if (kept && !kept.isSubmitted) showTextToast('报名信息还没有提交，下次可以接着填');
  }

  protected async load(): Promise<Questionnaire> {
    const { questionnaireId, participantId } = this.args;
    // The draft is read while the request runs. If either one rejects, the whole load fails.
    const [{ questionnaire }, kept] = await Promise.all([
      questionnaireClient().callGetQuestionnaire({
        questionnaireId,
        choice: { case: 'participantView', value: { participantId } },
      }),
      this.draft.read(),
    ]);
    if (!questionnaire) throw new AppException('没有找到这份问卷');
    // Keep answers that were given during the refresh.
    const answered = this.hasChanges ? this.viewState.data : kept?.questionnaire;
    // The loaded questions are the base, and only answers that still fit are copied into them.
    // Without changes or a draft, the answers that came with the questionnaire stay.
    return answered ? adoptAnswers(questionnaire, answered) : questionnaire;
  }

  answerQuestion(questionId: string, answer: string): void {
    // The check of the case also narrows the type: image questions have no `answer` and are left
    // alone.
    this.changeAnswer(questionId, ({ choice }) => {
      if (choice.case === 'text' || choice.case === 'singleChoice') choice.value.answer = answer;
    });
  }

  removeAnswerImage(questionId: string, { url }: ObjectInfo): void {
    this.changeImages(questionId, (images) => images.filter((image) => image.url !== url));
  }

  async pickQuestionnaireImages(questionId: string, maxCount: number): Promise<void> {
    const items = await pickMedia('gallery', maxCount, 'image');
    if (items.length === 0) return;
    // Other formats are converted to JPEG.
    if (items.some(({ mimeType }) => mimeType === 'image/gif')) {
      showTextToast('上传图片仅支持jpg、jpeg、png');
    }
    // Goes on with the picked items also after the toast about GIFs, which is only a hint.
    await this.uploadQuestionnaireImages(questionId, items);
  }

  /** Expects complete answers. Resolves with false after a failure. */
  async submitQuestionnaireAnswers(questionnaire: Questionnaire): Promise<boolean> {
    const { participantId } = this.args;
    // Set before the first await, so that the cards are inert before anything is sent or stored.
    this.setSending(true);
    // Without a participant there is nobody to send the answers for. The draft keeps them, and its
    // mark stops a later visit without changes from telling that they are unsubmitted.
    if (!participantId) {
      await this.draft.keep({ questionnaire, isSubmitted: true });
      return true;
    }

    const sending = wrapAsViewState(sendAnswers(questionnaire, participantId));
    const outcome = await showLoadingWhile('提交中…', sending);
    await awaitViewStateWithToast(outcome, () => showTextToast('提交成功'));
    if (outcome.state !== 'success') {
      // Makes the cards editable again, so that the user can correct something or try once more.
      this.setSending(false);
      return false;
    }
    await new Promise((resolve) => setTimeout(resolve, timeToReadSuccess));
    return true;
  }

  private async uploadQuestionnaireImages(
    questionId: string,
    items: readonly MediaItem[],
  ): Promise<void> {
    this.setUploading(true);
    // One failed upload must not discard the others: if 1 of 3 fails, the other 2 are still added
    // and the toast counts 1.
    const uploading = Promise.allSettled(items.map((item) => this.uploadImage(item)));
    const uploads = await showLoadingWhile('上传中…', uploading);
    this.setUploading(false);
    // The user has left during the upload, so there is no toast and the draft isn't touched.
    if (this.isDisposed) return;
    const failures = uploads.filter((upload) => upload.status === 'rejected');
    // Gives the reason of the first failure only, next to the number of all failures. Without
    // failures it is undefined, which selects the success toast.
    const reason = failures[0] && (describeRpcError(failures[0].reason) || '未知错误');
    showTextToast(reason ? `${failures.length}张图片上传失败, 错误：${reason}` : '上传成功');
    this.changeImages(questionId, (images) => [
      ...images,
      ...uploads.flatMap((upload) => (upload.status === 'fulfilled' ? upload.value : [])),
    ]);
  }

  private async uploadImage({ localUri }: MediaItem): Promise<ObjectInfo> {
    // The file has to be fetched before its URI is released. The release comes before the check of
    // the signal, so that it also happens when the upload is cancelled.
    const file = getLocalFile(localUri);
    releaseLocalFile(localUri);
    const { signal } = this.leaving;
    // The user may have left while picking, in which case no upload should start.
    signal.throwIfAborted();
    const { objectId, remoteUrl } = await uploadImageFile(file, 'questionnaire', { signal });
    // Throwing makes this upload count as a failure, instead of adding an image without an id.
    if (!objectId) throw new AppException('上传文件失败');
    return create(ObjectInfoSchema, {
      id: objectId,
      contentType: 'image/*',
      url: remoteUrl,
      choice: { case: 'imageInfo', value: {} },
    });
  }

  /**
   * Takes a function instead of a finished list, since images may have been added or removed
   * between the start of an upload and its end.
   */
  private changeImages(questionId: string, change: (images: ObjectInfo[]) => ObjectInfo[]): void {
    this.changeAnswer(questionId, ({ choice }) => {
      if (choice.case !== 'imageQuestion') return;
      choice.value.answerImages = change(choice.value.answerImages);
    });
  }

  /** Changes the current answers, not those from the start of an upload. */
  private changeAnswer(questionId: string, change: (field: QuestionnaireField) => void): void {
    if (!this.viewState.data) return;
    // The edit works on a copy, so the message in the current state is not modified under those
    // who still hold it.
    const questionnaire = clone(QuestionnaireSchema, this.viewState.data);
    for (const field of questionnaire.fields) if (field.questionId === questionId) change(field);
    this.hasChanges = true;
    this.setViewStateSuccess(questionnaire);
    // Not awaited, so that typing doesn't wait for the storage. A change to submitted answers
    // makes the draft unsubmitted again.
    void this.draft.keep({ questionnaire, isSubmitted: false });
  }

  private setUploading(isUploading: boolean): void {
    this.isUploading = isUploading;
    this.notify();
  }

  private setSending(isSending: boolean): void {
    this.isSending = isSending;
    this.notify();
  }
}
