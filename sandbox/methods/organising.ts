import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { ApiError } from '../call.ts';
import { implement } from '../rpc.ts';
import { OrderStatus } from '../world/campaigns.ts';
import { findCampaign, findPost, findTickets, hasBegun, listGroups } from './campaignState.ts';
import { checkIsStaff } from './clubs.ts';

export const organisingMethods = implement(PeltraService, {
  /** Calls the whole activity off, with all its groups, and gives everybody the money back. */
  closeCampaign({ campaignId }, call) {
    const { database } = call;
    const post = findPost(findCampaign(campaignId, call).postId, call);
    checkIsStaff(post.clubId, call);
    if (hasBegun(post)) throw new ApiError(400, 'CAMPAIGN_BEGUN', '活动已经开始，不能取消');
    database.posts.put({ ...post, isCalledOff: true });
    for (const campaign of listGroups(post, call)) {
      const { taken, waiting } = findTickets(campaign, call);
      for (const ticket of [...taken, ...waiting]) {
        const order = database.orders.get(ticket.orderId);
        const isPaid = order?.status !== OrderStatus.Created;
        const state = isPaid ? TicketInfo_State.REFUND : TicketInfo_State.CANCEL;
        database.tickets.put({ ...ticket, state });
        if (order && !isPaid) database.orders.put({ ...order, status: OrderStatus.Cancelled });
      }
    }
    return {};
  },
});
