/*
 * Loads the threads below a report and sends the user's own reply, which consists of text, a photo
 * or both, and may answer a comment. A draft follows the unsent input, and OnceSender gets the
 * sending function along with a check for whether a reply has arrived. A send collects the photos,
 * sends, clears the input after a success, reloads the list and marks the new reply. onStart
 * connects the photos and the draft to the model, so it has to run before the user writes.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import {
  type Comment,
  CommentTargetType,
  type ListThreadsResponse_Item,
} from '#/proto/gen/peltra/comment_pb';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { isUnsavedText } from '#/widgets/dialog/useUnsavedGuard';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { collectPhotos } from '../shared/adding/collectPhotos';
import { OnceSender } from '../shared/adding/OnceSender';
import { RouteFormDraft } from '../shared/adding/RouteFormDraft';

interface AnsweredComment {
  id: string;
  /**
   * Compared with the nickname on stored replies in hasReplyArrived. Empty if the comment has no
   * author.
   */
  authorName: string;
}

type ReplyInput = Pick<RepliesViewModel, 'text' | 'answered'>;

interface Reply {
  reportId: string;
  content: string;
  /** The id of the photo, if there is one. */
  objectId: string | undefined;
  answered: AnsweredComment | undefined;
}

/**
 * Applies both to the list on the page and to the search in hasReplyArrived, since both use
 * listThreads.
 */
const shownThreads = 20;

/** The replies to a report, and the user's new reply. */
export class RepliesViewModel extends PagedListViewModel<readonly ListThreadsResponse_Item[]> {
  readonly photos = this.track(new MediaUploadListModel('comment'));
  text = '';
  /** The comment that the new reply answers. Undefined for a reply to the report itself. */
  answered: AnsweredComment | undefined;
  isSending = false;
  /** The id of the reply that was just sent. The list scrolls to it. */
  sentId: string | undefined;
  private readonly sender = new OnceSender(sendReply, hasReplyArrived);
  private readonly draft: RouteFormDraft<ReplyInput>;

  constructor(
    private readonly routeId: string,
    private readonly reportId: string,
  ) {
    super();
    // The key contains the report's id, so replies to different reports have separate drafts.
    this.draft = new RouteFormDraft(`reply ${reportId}`, this.photos);
  }

  override onStart(): void {
    super.onStart();
    // canSend and hasLongInput depend on the photos, which are a model of their own. Without
    // passing on their changes, the page wouldn't learn of them.
    this.photos.subscribe(() => this.notify());
    // The draft gets the input through a callback, so it sees the current text and answered
    // comment whenever it asks.
    void this.draft.follow(
      this,
      () => this.input,
      (begunAt) => {
        this.sender.unansweredSince = begunAt;
      },
    );
  }

  /** Only long input is worth a warning before the page closes. A short text is restored the next time. */
  get hasLongInput(): boolean {
    return isUnsavedText(this.text) || this.photos.entries.length > 0;
  }

  get canSend(): boolean {
    // Spaces alone can't be sent, but a photo without text can.
    return this.text.trim() !== '' || this.photos.entries.length > 0;
  }

  protected async load(): Promise<readonly ListThreadsResponse_Item[]> {
    return listThreads(this.reportId);
  }

  readonly setText = (text: string): void => {
    this.text = text;
    this.notify();
  };

  answer({ id, author }: Comment): void {
    this.answered = { id, authorName: author?.nickname ?? '' };
    this.notify();
  }

  /** Leaving the field empty cancels the answer to a comment: a later text replies to the report. */
  readonly leaveField = (): void => {
    // With text or a photo left, the reply keeps the comment that it answers.
    if (this.canSend) return;
    this.answered = undefined;
    this.notify();
  };

  readonly forget = (): Promise<void> => this.draft.forget();

  readonly send = async (): Promise<void> => {
    // setSending follows without an await in between, so a second tap can't slip past this check.
    if (this.isSending || !this.canSend) return;
    this.setSending(true);
    // Taken before sending, to recognise the new reply later: with a and b known, and a, b and c
    // after the reload, only c can be it.
    const knownIds = new Set(listComments(this.viewState.data).map(({ id }) => id));
    const isSent = await this.sendWritten();
    // After a failure the text, the photos and the answered comment stay for another try.
    if (isSent) {
      this.text = '';
      this.answered = undefined;
      for (const entry of this.photos.entries) this.photos.removeUploadEntry(entry);
      // Also if the user has closed the page meanwhile.
      this.draft.keep(undefined);
    }
    // Without an answer, the reply may still have arrived.
    tellChange('route', this.routeId);
    // Comes before the reload, so a slow list doesn't hold up the next reply.
    this.setSending(false);
    await this.refreshQuietly();
    // Others may have replied in the meantime, so an unknown id isn't enough and the author has to
    // match too.
    const isNew = ({ id, author }: Comment) => !knownIds.has(id) && author?.id === readOwnId();
    // If the reply isn't among the loaded threads, sentId becomes undefined and the list has
    // nothing to scroll to.
    if (isSent) this.sentId = listComments(this.viewState.data).find(isNew)?.id;
    this.notify();
  };

  private async sendWritten(): Promise<boolean> {
    const objectIds = await collectPhotos(this.photos);
    // Collecting the photos can take a while, so the draft is checked again afterwards. Nothing is
    // sent if it is over or the photos couldn't be collected.
    if (!objectIds || this.draft.isOver) return false;
    // Built once and used for both sending and checking. The trimming matters for the check, which
    // compares the exact text: " hi " is sent and searched for as "hi".
    const reply = {
      reportId: this.reportId,
      content: this.text.trim(),
      objectId: objectIds[0],
      answered: this.answered,
    };
    const sending = this.whileSubmitting(wrapAsViewState(this.sender.send(reply)));
    const { state } = await awaitViewStateWithToast(sending);
    return state === 'success';
  }

  private get input(): ReplyInput | undefined {
    // An answered comment alone isn't worth a draft, so the input is undefined until there is text
    // or a photo.
    const { text, answered } = this;
    return this.canSend ? { text, answered } : undefined;
  }

  private setSending(isSending: boolean): void {
    this.isSending = isSending;
    this.notify();
  }
}

const readOwnId = () => getService(UserProfileStore).getCurrentUserProfile()?.id;

/**
 * Keeps the order of the list: the comment of each thread, then its replies. A thread without a
 * comment still contributes its replies, and the default covers data that isn't loaded yet.
 */
const listComments = (threads: readonly ListThreadsResponse_Item[] = []): Comment[] =>
  threads.flatMap(({ comment, replies }) => [...(comment ? [comment] : []), ...replies]);

async function listThreads(reportId: string): Promise<readonly ListThreadsResponse_Item[]> {
  const { items } = await peltraClient().callListThreads({
    pagination: { limit: shownThreads },
    targetType: CommentTargetType.ROUTE_INTELLIGENCE,
    targetId: reportId,
  });
  return items;
}

/**
 * For a reply to the report itself, replyTo is undefined and only the target ties it to the
 * report.
 */
const sendReply = ({ reportId, content, objectId, answered }: Reply) =>
  peltraClient().callCreateComment(
    {
      content,
      objectId,
      replyTo: answered?.id,
      targetType: CommentTargetType.ROUTE_INTELLIGENCE,
      targetId: reportId,
    },
    { timeoutMs: onceOnlyTimeoutMs },
  );

/**
 * Searches by content, since the reply's id is unknown when no answer came back. Author, text,
 * answered nickname and photo must all match, with a missing nickname or photo compared as an
 * empty string. The time tells repeated texts apart: with `earliest` at 1000, the same text from
 * 900 is an older reply and doesn't count, while one from 1000 does.
 */
async function hasReplyArrived(
  { reportId, content, objectId = '', answered }: Reply,
  earliest: number,
): Promise<boolean> {
  const ownId = readOwnId();
  return listComments(await listThreads(reportId)).some(
    (comment) =>
      comment.createTime &&
      timestampMs(comment.createTime) >= earliest &&
      comment.author?.id === ownId &&
      comment.content === content &&
      comment.repliedUserNickname === (answered?.authorName ?? '') &&
      (comment.objectInfo?.id ?? '') === objectId,
  );
}
