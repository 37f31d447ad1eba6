import { CampaignKind } from '#/proto/gen/peltra/campaign_pb';
import { ParticipatedRecordKind } from '#/proto/gen/peltra/participant_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { type Order, OrderStatus } from '../world/campaigns.ts';
import { toTimestamp } from '../world/time.ts';
import { findCampaign, findPost } from './campaignState.ts';
import { describePrice } from './campaigns.ts';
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

function describeOrder(order: Order, call: Call) {
  const campaign = findCampaign(order.campaignId, call);
  const post = findPost(campaign.postId, call);
  const isWaiting = order.isWaiting && order.status === OrderStatus.Paid;
  return {
    ...(isWaiting ? waiting : news[order.status]),
    id: `record-${order.id}`,
    content: post.title,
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
  /** What became of the person's own orders, of one club or of all. */
  listParticipatedRecords({ clubId, pagination }, call) {
    const orders = call.database.orders
      .filter(({ buyerId }) => buyerId === call.person.id)
      .filter(({ campaignId }) => {
        const { postId } = findCampaign(campaignId, call);
        return !clubId || findPost(postId, call).clubId === clubId;
      })
      .sort((first, second) => second.createdAt - first.createdAt);
    const { page, nextCursor } = pageOf(orders, pagination);
    return { records: page.map((order) => describeOrder(order, call)), nextCursor };
  },
});
