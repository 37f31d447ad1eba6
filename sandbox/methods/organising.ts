import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ApiError } from '../call.ts';
import { implement } from '../rpc.ts';
import { hasBegun } from '../rules/campaigns.ts';
import { dissolve } from '../rules/orders.ts';
import { findCampaign, findPost } from './campaignState.ts';
import { checkIsStaff } from './clubs.ts';

export const organisingMethods = implement(PeltraService, {
  /** Calls the whole activity off, with all its groups, and gives everybody the money back. */
  closeCampaign({ campaignId }, call) {
    const { database } = call;
    const post = findPost(findCampaign(campaignId, call).postId, call);
    checkIsStaff(post.clubId, call);
    if (hasBegun(post)) throw new ApiError(400, 'CAMPAIGN_BEGUN', '活动已经开始，不能取消');
    database.posts.put({ ...post, isCalledOff: true });
    dissolve(database, post.id, Date.now());
    return {};
  },
});
