import { PartnerService } from '#/proto/gen/partner_pb';
import { implement } from '../rpc.ts';
import { listOwnStatuses } from './campaignPeople.ts';
import { findPost, listGroups } from './campaignState.ts';
import { checkIsStaff } from './clubs.ts';

/** Each post has a party of its own, with the same id. */
export const partyMethods = implement(PartnerService, {
  joinParty({ partyId }, call) {
    const post = findPost(partyId, call);
    const statuses = listGroups(post, call).flatMap((group) => listOwnStatuses(group, post, call));
    if (!statuses.some(({ isJoined }) => isJoined)) checkIsStaff(post.clubId, call);
    return {};
  },

  getParty({ partyId }, call) {
    const { id, title } = findPost(partyId, call);
    return { party: { id, title, postId: id, chatRoomId: `party-${id}` } };
  },
});
