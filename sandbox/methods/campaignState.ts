import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { ApiError, type Call } from '../call.ts';
import type { Campaign, Post, Ticket } from '../world/campaigns.ts';

export function findPost(id: string, { database }: Call): Post {
  const post = database.posts.get(id);
  if (!post) throw new ApiError(404, 'POST_NOT_FOUND', '没有找到这个活动');
  return post;
}

export function findCampaign(id: string, { database }: Call): Campaign {
  const campaign = database.campaigns.get(id);
  if (!campaign) throw new ApiError(404, 'CAMPAIGN_NOT_FOUND', '没有找到这个活动');
  return campaign;
}

export const listGroups = (post: Post, { database }: Call): Campaign[] =>
  database.campaigns.filter(({ postId }) => postId === post.id);

const givenUp = [TicketInfo_State.CANCEL, TicketInfo_State.REFUND, TicketInfo_State.PARTIAL_REFUND];

/** Who takes the places of a campaign, and who waits for one, in the order in which they came. */
export function findTickets(
  { id }: Campaign,
  { database }: Call,
): { taken: Ticket[]; waiting: Ticket[] } {
  const tickets = database.tickets.filter(
    ({ campaignId, state }) => campaignId === id && !givenUp.includes(state),
  );
  const isWaiting = ({ orderId }: Ticket) => database.orders.get(orderId)?.isWaiting ?? false;
  return {
    taken: tickets.filter((ticket) => !isWaiting(ticket)),
    waiting: tickets.filter(isWaiting),
  };
}

export function countFreePlaces(campaign: Campaign, call: Call) {
  const { taken, waiting } = findTickets(campaign, call);
  return {
    free: Math.max(campaign.places - taken.length, 0),
    freeToWait: Math.max(campaign.waitingPlaces - waiting.length, 0),
  };
}

export const hasBegun = ({ startsAt, isCalledOff }: Post) => isCalledOff || startsAt <= Date.now();

export const isOver = ({ endsAt, isCalledOff }: Post) => isCalledOff || endsAt <= Date.now();

export const statusOf = (post: Post) =>
  isOver(post) ? CampaignStatus.ENDED : CampaignStatus.ONGOING;

interface TimeRange {
  start?: Timestamp;
  end?: Timestamp;
}

export function startsWithin(range: TimeRange | undefined, { startsAt }: Post): boolean {
  const from = Number(range?.start?.seconds ?? 0) * 1000;
  const to = Number(range?.end?.seconds ?? Number.POSITIVE_INFINITY) * 1000;
  return startsAt >= from && startsAt <= to;
}

/** The next one first, then those under way, at last those that are over, the latest first. */
export function compareByTime(first: Post, second: Post): number {
  const stage = (post: Post) => Number(hasBegun(post)) + Number(isOver(post));
  const difference =
    stage(first) - stage(second) ||
    (hasBegun(first) ? second.startsAt - first.startsAt : first.startsAt - second.startsAt);
  return difference || first.id.localeCompare(second.id);
}
