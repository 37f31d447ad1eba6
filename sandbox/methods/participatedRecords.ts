import { CampaignKind } from '#/proto/gen/peltra/campaign_pb';
import { ParticipatedRecordKind } from '#/proto/gen/peltra/participant_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { type Order, OrderStatus } from '../world/campaigns.ts';
import { toTimestamp } from '../world/time.ts';
import { findCampaign, findPost } from './campaignState.ts';
import { describePrice } from './campaigns.ts';
import { checkIsStaff } from './clubs.ts';
import { pageOf } from './paging.ts';

const news: Record<OrderStatus, { kind: ParticipatedRecordKind; title: string }> = {
  [OrderStatus.Created]: { kind: ParticipatedRecordKind.P_JOIN, title: '报名还没有付款' },
  [OrderStatus.Paid]: { kind: ParticipatedRecordKind.P_PAID, title: '上车成功' },
  [OrderStatus.Cancelled]: { kind: ParticipatedRecordKind.P_CLOSE_UNPAID, title: '报名已取消' },
  [OrderStatus.Closed]: {
    kind: ParticipatedRecordKind.P_AGREE_REFUND,
    title: '已下车，费用已退回',
  },
};

const waiting = { kind: ParticipatedRecordKind.P_WAIT_CONFIRM, title: '正在候补等位' };

const formatStart = (time: number) =>
  new Date(time).toLocaleString('zh-CN', {
    timeZone: 'Asia/Shanghai',
    month: 'long',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

const listOwnOrders = ({ database, person }: Call) =>
  database.orders
    .filter(({ buyerId }) => buyerId === person.id)
    .sort((first, second) => second.createdAt - first.createdAt);

function describeOrder(order: Order, call: Call) {
  const campaign = findCampaign(order.campaignId, call);
  const post = findPost(campaign.postId, call);
  const isWaiting = order.isWaiting && order.status === OrderStatus.Paid;
  return {
    ...(isWaiting ? waiting : news[order.status]),
    id: `record-${order.id}`,
    content: `${formatStart(post.startsAt)}，${post.place.name}集合`,
    campaignInfo: {
      campaignPicUrl: call.link(post.pictures[0]?.path ?? ''),
      campaignTitle: post.title,
      campaignKind: CampaignKind.CREATE_TEAM,
    },
    requestInfo: {
      campaignId: campaign.id,
      orderId: order.id,
      price: describePrice(order.price),
      campaignCreatorUserId: post.clubId,
      participantUserId: order.buyerId,
    },
    createTime: toTimestamp(order.createdAt),
    participantId: order.participationId,
    postInfo: { postId: post.id },
  };
}

export const participatedRecordMethods = implement(PeltraService, {
  /** What became of the person's own orders, of one club or of all. Whoever lists them has read them. */
  listParticipatedRecords({ clubId, pagination }, call) {
    const orders = listOwnOrders(call).filter(({ campaignId }) => {
      const { postId } = findCampaign(campaignId, call);
      return !clubId || findPost(postId, call).clubId === clubId;
    });
    if (!clubId) call.database.recordReadings.put({ id: call.person.id, readAt: Date.now() });
    const { page, nextCursor } = pageOf(orders, pagination);
    return { records: page.map((order) => describeOrder(order, call)), nextCursor };
  },

  /** Of the person's own records, or with a club of those that its staff answers. */
  getParticipatedRecordUnreadCount({ clubId }, call) {
    const { database, person } = call;
    if (clubId) {
      checkIsStaff(clubId, call);
      const unread = database.participatedRecords.filter(
        (record) => record.clubId === clubId && !record.isRead,
      );
      return { unreadCount: unread.length };
    }
    const readAt = database.recordReadings.get(person.id)?.readAt ?? 0;
    const orders = listOwnOrders(call);
    return {
      unreadCount: orders.filter(({ createdAt }) => createdAt > readAt).length,
      firstRecord: orders[0] && describeOrder(orders[0], call),
    };
  },
});
