/*
 * Shows what a person has taken part in: the posts of their campaigns, and the number of people
 * they were there with. Both methods start from `listPlacesOf`, which keeps the tickets that still
 * hold a place, and leave out what hasn't begun. An empty id in the request stands for the caller.
 */
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { findTickets, hasBegun } from '../rules/campaigns.ts';
import type { Post } from '../world/campaigns.ts';
import type { Ticket } from '../world/orders.ts';
import { findCampaign, findPost } from './campaignState.ts';
import { describeCampaign, describePost } from './campaigns.ts';
import { pageOf } from './paging.ts';

/** A person's tickets with a place in a campaign, past ones included. */
const listPlacesOf = (personId: string, { database }: Call): Ticket[] =>
  database.tickets
    .filter(({ holderId }) => holderId === personId)
    .filter((ticket) => {
      // `includes` compares objects by identity, so `findTickets` has to return the very ticket
      // objects of the database, not copies. A ticket whose campaign is missing is dropped.
      const campaign = database.campaigns.get(ticket.campaignId);
      return campaign && findTickets(campaign, database).taken.includes(ticket);
    });

const latestFirst = ({ startsAt }: Post) => [-startsAt];

export const profileFeedMethods = implement(PeltraService, {
  listCampaignsByParticipantId({ id, pagination }, call) {
    const places = listPlacesOf(id || call.person.id, call);
    // Keyed by post, so a person with two tickets for one post sees it once, with the later ticket
    // in the list.
    const placeIn = new Map(
      places.map((ticket) => [findCampaign(ticket.campaignId, call).postId, ticket]),
    );
    const posts = [...placeIn.keys()].map((postId) => findPost(postId, call));
    const { page, nextCursor } = pageOf(
      posts.filter((post) => hasBegun(post) && !post.isCalledOff),
      pagination,
      latestFirst,
    );
    return {
      items: page.flatMap((post) => {
        // Finds the ticket again, since `pageOf` was given just the posts.
        const ticket = placeIn.get(post.id);
        if (!ticket) return [];
        const campaign = findCampaign(ticket.campaignId, call);
        return {
          post: describePost(post, call),
          campaign: describeCampaign(campaign, post, call),
          participantId: ticket.participationId,
          isPaid: true,
        };
      }),
      nextCursor,
    };
  },

  /** Counts the people who took part in the same campaigns. */
  getUserStatistics({ uid }, call) {
    // A set, so somebody met in three campaigns counts once.
    const others = new Set<string>();
    for (const { campaignId } of listPlacesOf(uid || call.person.id, call)) {
      const campaign = findCampaign(campaignId, call);
      if (!hasBegun(findPost(campaign.postId, call))) continue;
      for (const { holderId } of findTickets(campaign, call.database).taken) others.add(holderId);
    }
    // The person's own tickets are among those taken, so they have to be removed before counting.
    others.delete(uid || call.person.id);
    return { statInfo: { togetherPlayerCount: others.size } };
  },
});
