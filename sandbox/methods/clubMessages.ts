/*
 * Gives a club's staff their messages: a summary for each club that the caller manages, the open
 * refund requests, and the full list of records about orders. Order news and membership
 * applications are separate collections, which the summary merges by time. In order news,
 * `readerId` holds the club's id when the club is the reader. Opening the full list marks news as
 * read and so lowers the count in the summary. Answering a refund request also updates the
 * person's place in the campaign's chat.
 */
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { ParticipatedRecordKind } from '#/proto/gen/peltra/participant_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { leaveWithoutPlace } from '../rules/chat.ts';
import { isManaging } from '../rules/clubs.ts';
import { answerRefund, readNews } from '../rules/orders.ts';
import type { OrderNews } from '../world/orders.ts';
import { toTimestamp } from '../world/time.ts';
import { checkIsStaff, describeClubAccount, findClub } from './clubs.ts';
import { pageOf } from './paging.ts';
import {
  describeRecord,
  findPostOf,
  latestFirst,
  nicknameOf,
  titleOf,
} from './participatedRecords.ts';

const isRefundRequest = ({ kind }: OrderNews) => kind === ParticipatedRecordKind.C_APPLY_REFUND;

/** Unread news of a club's staff, newest first. Refund requests stay until they are answered. */
function listNews(clubId: string, call: Call) {
  const { clubMembers, orderNews } = call.database;
  // A read refund request passes this filter, while a read record of another kind doesn't.
  const records = orderNews
    .filter((news) => news.readerId === clubId && (!news.isRead || isRefundRequest(news)))
    .map((news) => ({
      time: news.createdAt,
      text: `${titleOf(news, call)}：${findPostOf(news, call).title}`,
    }));
  // Applications have no read flag here, so one counts as news until its state changes.
  const applications = clubMembers
    .filter((member) => member.clubId === clubId && member.state === ClubMemberState.APPLYING)
    .map((member) => ({
      time: member.changedAt,
      text: `${nicknameOf(member.personId, call)}申请加入俱乐部`,
    }));
  // The spread makes a new array, so sorting in place doesn't touch the stored records.
  return [...records, ...applications].sort((first, second) => second.time - first.time);
}

/** Shown for a club without news. */
function findLastJoin(clubId: string, call: Call) {
  // Without any joined member, `latest` is undefined, and the function passes that on.
  const [latest] = call.database.clubMembers
    .filter((member) => member.clubId === clubId && member.state === ClubMemberState.JOINED)
    .sort((first, second) => second.changedAt - first.changedAt);
  return (
    latest && { time: latest.changedAt, text: `${nicknameOf(latest.personId, call)}加入了俱乐部` }
  );
}

export const clubMessageMethods = implement(PeltraService, {
  listClubMessageSummary(_, call) {
    const posts = call.database.clubStaff.filter(
      ({ personId, role }) => personId === call.person.id && isManaging(role),
    );
    return {
      items: posts.map(({ clubId }) => {
        // The first item is the newest because `listNews` sorts. The fallback text doesn't raise
        // `messageCount`, so a quiet club shows 0 next to its last join.
        const news = listNews(clubId, call);
        const latest = news[0] ?? findLastJoin(clubId, call);
        return {
          club: describeClubAccount(findClub(clubId, call), call),
          messageCount: news.length,
          content: latest?.text,
          messageTime: latest && toTimestamp(latest.time),
        };
      }),
    };
  },

  listPendingParticipatedRecords({ clubId, pagination }, call) {
    checkIsStaff(clubId, call);
    // `isRead` plays no part here, so reading the full list doesn't empty this one.
    const pending = call.database.orderNews.filter(
      (news) => news.readerId === clubId && isRefundRequest(news),
    );
    const { page, nextCursor } = pageOf(pending, pagination, latestFirst);
    return { records: page.map((news) => describeRecord(news, call)), nextCursor };
  },

  /** Marks the records as read, for the whole staff. */
  listParticipatedRecordsOfClub({ clubId, pagination }, call) {
    checkIsStaff(clubId, call);
    // This writes, so it must come after the permission check. The records are fetched afterwards
    // and include those that were read long ago.
    readNews(call.database, clubId, Date.now());
    const records = call.database.orderNews.filter(({ readerId }) => readerId === clubId);
    const { page, nextCursor } = pageOf(records, pagination, latestFirst);
    return { records: page.map((news) => describeRecord(news, call)), nextCursor };
  },

  processRefundByParticipatedRecordResponse({ participatedRecordId, agree, reason }, call) {
    const request = call.database.orderNews.get(participatedRecordId);
    checkIsStaff(call.clubId, call);
    // An unknown id gives undefined here and ends in the same 404 as a request to another club.
    // After this check, `request` is known to exist.
    if (request?.readerId !== call.clubId) {
      throw new ApiError(404, 'REQUEST_NOT_FOUND', '没有找到这条申请');
    }
    const answer = { requestId: request.id, isAgreed: agree, reason };
    answerRefund(call.database, answer, Date.now());
    const { campaignId = '' } = call.database.orders.get(request.orderId) ?? {};
    // Runs after a refusal, too. It follows `answerRefund` so that it works on the state which the
    // answer has left.
    leaveWithoutPlace(call.database, { campaignId, personId: request.personId }, Date.now());
    return {};
  },
});
