/*
 * Serves the comment threads and thumbs-up of route reports. Each method first rejects target
 * types other than a route report, then reads the database or hands the change to the route rules.
 * Listed and newly created comments both pass through describeReply, so they reach the app in the
 * same shape.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { type CommentSchema, CommentTargetType } from '#/proto/gen/peltra/comment_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { TargetType, ThumbUpService } from '#/proto/gen/thumbup_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { addReply, findReport, takeThumbUpBack, thumbUp } from '../rules/routes.ts';
import type { RouteReply } from '../world/routes.ts';
import { toTimestamp } from '../world/time.ts';
import { describePicture } from './campaigns.ts';
import { pageOf } from './paging.ts';
import { findOwnUpload } from './profiles.ts';
import { describeMember } from './routes.ts';

/** People can reply only to reports about routes. */
function checkIsReport(isReport: boolean): void {
  if (!isReport) throw new ApiError(400, 'UNKNOWN_TARGET', '这里还不能评论和点赞');
}

export const routeReplyMethods = implement(PeltraService, {
  /** Newest thread first. Replies are sorted from old to new. */
  listThreads({ targetType, targetId, pagination }, call) {
    checkIsReport(targetType === CommentTargetType.ROUTE_INTELLIGENCE);
    const { id } = findReport(call.database, targetId);
    const replies = call.database.routeReplies.filter(({ reportId }) => reportId === id);
    // Only replies without a threadId start a thread and are paged, so the page limit counts
    // threads and not the answers inside them. The full list of replies is kept, because the
    // answers are picked from it below.
    const { page, nextCursor } = pageOf(
      replies.filter(({ threadId }) => !threadId),
      pagination,
      ({ createdAt }) => [-createdAt],
    );
    return {
      items: page.map((comment) => ({
        comment: describeReply(comment, call),
        replies: replies
          .filter(({ threadId }) => threadId === comment.id)
          .sort((one, other) => one.createdAt - other.createdAt)
          .map((reply) => describeReply(reply, call)),
      })),
      nextCursor,
    };
  },

  createComment({ targetType, targetId, content, objectId, replyTo }, call) {
    checkIsReport(targetType === CommentTargetType.ROUTE_INTELLIGENCE);
    // The picture is looked up among the caller's own uploads, and only when an objectId was sent;
    // a comment of text alone is stored with picture undefined.
    const reply = addReply(
      call.database,
      {
        reportId: targetId,
        personId: call.person.id,
        content,
        picture: objectId ? findOwnUpload(objectId, call) : undefined,
        replyTo,
      },
      Date.now(),
    );
    return { comment: describeReply(reply, call) };
  },
});

export const thumbUpMethods = implement(ThumbUpService, {
  createThumbUp({ targetType, targetId }, { database, person }) {
    checkIsReport(targetType === TargetType.ROUTEINTEL);
    thumbUp(database, targetId, person.id);
    return {};
  },

  deleteThumbUp({ targetType, targetId }, { database, person }) {
    checkIsReport(targetType === TargetType.ROUTEINTEL);
    takeThumbUpBack(database, targetId, person.id);
    return {};
  },
});

function describeReply(
  { id, personId, content, picture, threadId, repliedPersonId, createdAt }: RouteReply,
  call: Call,
): MessageInitShape<typeof CommentSchema> {
  // A reply that starts a thread has no threadId, so it reports its own id: reply 'a' gives
  // threadId 'a', and an answer to it gives 'a' too. The nickname is looked up only when
  // repliedPersonId is set.
  return {
    id,
    createTime: toTimestamp(createdAt),
    content,
    objectInfo: picture && describePicture(picture, call),
    threadId: threadId || id,
    author: describeMember(personId, call),
    repliedUserNickname: repliedPersonId && describeMember(repliedPersonId, call).nickname,
  };
}
