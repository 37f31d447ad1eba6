/*
 * Turns stored order news into the records that a reader sees, and counts the unread ones. News is
 * selected by its `readerId`, which holds a person's id or, for news to staff, a club's id. From a
 * piece of news the code goes to its order, then to the campaign and the post, and
 * `describeRecord` joins the parts. Both methods share the order `latestFirst`.
 */
import { CampaignKind } from '#/proto/gen/peltra/campaign_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { readNews } from '../rules/orders.ts';
import type { Post } from '../world/campaigns.ts';
import type { OrderNews } from '../world/orders.ts';
import { toTimestamp } from '../world/time.ts';
import { findCampaign, findPost } from './campaignState.ts';
import { checkIsStaff } from './clubs.ts';
import { pageOf, sortByPosition } from './paging.ts';

/**
 * Negated because the paging code sorts ascending. News created at the same moment is ordered by
 * id.
 */
export const latestFirst = ({ createdAt }: OrderNews) => [-createdAt];

/**
 * `||` rather than `??`, so an empty nickname gets the fallback too, as does a person who isn't in
 * the database.
 */
export const nicknameOf = (personId: string, { database }: Call) =>
  database.people.get(personId)?.nickname || '新朋友';

/** For the staff of a club, the title begins with the participant's name. */
export const titleOf = ({ readerId, personId, title }: OrderNews, call: Call) =>
  readerId === personId ? title : `${nicknameOf(personId, call)}${title}`;

function findCampaignOf({ orderId }: OrderNews, call: Call) {
  return findCampaign(call.database.orders.get(orderId)?.campaignId ?? '', call);
}

export const findPostOf = (news: OrderNews, call: Call): Post =>
  findPost(findCampaignOf(news, call).postId, call);

/**
 * The time zone is fixed, so the text doesn't depend on the zone of the machine that runs this.
 */
const formatStart = (time: number) =>
  new Date(time).toLocaleString('zh-CN', {
    timeZone: 'Asia/Shanghai',
    month: 'long',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

/**
 * 100 fen are one yuan: 1250 becomes `12.50`. The result is a string with two decimals, also for
 * whole amounts.
 */
const formatFen = (fen: number) => (fen / 100).toFixed(2);

/**
 * The content depends on `paidBack`: an amount above zero gives the refund text, while zero or no
 * value gives the start and meeting place. `refundInfo` depends on `reason` alone, so an empty
 * reason still produces it.
 */
export function describeRecord(news: OrderNews, call: Call) {
  const campaign = findCampaignOf(news, call);
  const post = findPost(campaign.postId, call);
  return {
    id: news.id,
    kind: news.kind,
    title: titleOf(news, call),
    content: news.paidBack
      ? `费用已退回 ¥${formatFen(news.paidBack)}`
      : `${formatStart(post.startsAt)}，${post.place.name}集合`,
    campaignInfo: {
      campaignPicUrl: call.link(post.pictures[0]?.path ?? ''),
      campaignTitle: post.title,
      campaignKind: CampaignKind.CREATE_TEAM,
    },
    requestInfo: {
      campaignId: campaign.id,
      orderId: news.orderId,
      price: { value: formatFen(news.price) },
      campaignCreatorUserId: post.clubId,
      participantUserId: news.personId,
    },
    refundInfo:
      news.reason === undefined
        ? undefined
        : { ticketCount: news.ticketCount, reason: news.reason },
    createTime: toTimestamp(news.createdAt),
    participantId: news.participationId,
    postInfo: { postId: post.id, questionnaireId: post.questionnaireId },
  };
}

const listNewsOf = (readerId: string, { database }: Call) =>
  database.orderNews.filter((news) => news.readerId === readerId);

export const participatedRecordMethods = implement(PeltraService, {
  /** News about the person's own orders, of one club or of all. A list for all clubs marks them as read. */
  listParticipatedRecords({ clubId, pagination }, call) {
    // The club of a piece of news isn't stored with it but found through its post, so narrowing to
    // one club looks up a post for each piece.
    const news = listNewsOf(call.person.id, call).filter(
      (one) => !clubId || findPostOf(one, call).clubId === clubId,
    );
    if (!clubId) readNews(call.database, call.person.id, Date.now());
    const { page, nextCursor } = pageOf(news, pagination, latestFirst);
    return { records: page.map((one) => describeRecord(one, call)), nextCursor };
  },

  /** Without `clubId`, counts the person's own records, otherwise those of the club's staff. */
  getParticipatedRecordUnreadCount({ clubId }, call) {
    // Must come before the list is read: below, the club's id serves as the reader's id and would
    // select the staff's news for whoever asks.
    if (clubId) checkIsStaff(clubId, call);
    // Sorted without paging, because the count covers the whole list. `firstRecord` is the latest
    // news, whether read or not, and is undefined for an empty list.
    const news = sortByPosition(listNewsOf(clubId || call.person.id, call), latestFirst);
    return {
      unreadCount: news.filter(({ isRead }) => !isRead).length,
      firstRecord: news[0] && describeRecord(news[0], call),
    };
  },
});
