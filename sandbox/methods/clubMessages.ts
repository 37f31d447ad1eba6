import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { ParticipatedRecordKind } from '#/proto/gen/peltra/participant_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import type { ParticipatedRecord } from '../world/participatedRecords.ts';
import { toTimestamp } from '../world/time.ts';
import { checkIsStaff, describeClubAccount, findClub } from './clubs.ts';
import { pageOf } from './paging.ts';

const recordTexts: Partial<Record<ParticipatedRecordKind, string>> = {
  [ParticipatedRecordKind.C_APPLY_REFUND]: '申请退款',
  [ParticipatedRecordKind.C_PAID]: '报名成功',
};

const nicknameOf = (personId: string, { database }: Call) =>
  database.people.get(personId)?.nickname || '新朋友';

/** What waits for the staff of a club, newest first. */
function listNews(clubId: string, call: Call) {
  const { clubMembers, participatedRecords } = call.database;
  const records = participatedRecords
    .filter((record) => record.clubId === clubId && !record.isRead)
    .map((record) => ({
      time: record.createdAt,
      text: `${nicknameOf(record.personId, call)}${recordTexts[record.kind]}：${record.campaignTitle}`,
    }));
  const applications = clubMembers
    .filter((member) => member.clubId === clubId && member.state === ClubMemberState.APPLYING)
    .map((member) => ({
      time: member.changedAt,
      text: `${nicknameOf(member.personId, call)}申请加入俱乐部`,
    }));
  return [...records, ...applications].sort((first, second) => second.time - first.time);
}

/** What a club without news shows: who came last. */
function findLastJoin(clubId: string, call: Call) {
  const [latest] = call.database.clubMembers
    .filter((member) => member.clubId === clubId && member.state === ClubMemberState.JOINED)
    .sort((first, second) => second.changedAt - first.changedAt);
  return (
    latest && { time: latest.changedAt, text: `${nicknameOf(latest.personId, call)}加入了俱乐部` }
  );
}

function describeRecord(record: ParticipatedRecord, call: Call) {
  return {
    id: record.id,
    title: `${nicknameOf(record.personId, call)}${recordTexts[record.kind]}`,
    content: record.reason || record.campaignTitle,
    kind: record.kind,
    campaignInfo: {
      campaignPicUrl: call.link(record.campaignCover),
      campaignTitle: record.campaignTitle,
    },
    requestInfo: {
      price: { value: (record.price / 100).toFixed(2) },
      participantUserId: record.personId,
    },
    refundInfo: { ticketCount: record.ticketCount, reason: record.reason },
    createTime: toTimestamp(record.createdAt),
    participantId: record.personId,
  };
}

export const clubMessageMethods = implement(PeltraService, {
  listClubMessageSummary(_, call) {
    const posts = call.database.clubStaff.filter(({ personId }) => personId === call.person.id);
    return {
      items: posts.map(({ clubId }) => {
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
    const pending = call.database.participatedRecords
      .filter(
        (record) =>
          record.clubId === clubId && record.kind === ParticipatedRecordKind.C_APPLY_REFUND,
      )
      .sort((first, second) => second.createdAt - first.createdAt);
    const { page, nextCursor } = pageOf(pending, pagination);
    return { records: page.map((record) => describeRecord(record, call)), nextCursor };
  },
});
