import { CampaignJoinLimit, CampaignVisibility } from '#/proto/gen/peltra/campaign_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import type { ReadonlyDatabase } from '../records.ts';
import type { Campaign, CampaignWorld, Post } from '../world/campaigns.ts';
import type { ClubWorld } from '../world/clubs.ts';
import { OrderStatus, type OrderWorld, type Ticket } from '../world/orders.ts';
import { findMember, isBlocked } from './clubs.ts';

/** All records that decide who may join a campaign. */
export type CampaignDb = ReadonlyDatabase<
  CampaignWorld & Pick<ClubWorld, 'clubMembers' | 'clubBlocks'> & OrderWorld
>;

export const hasBegun = ({ startsAt, isCalledOff }: Post, now = Date.now()) =>
  isCalledOff || startsAt <= now;

export const isOver = ({ endsAt, isCalledOff }: Post, now = Date.now()) =>
  isCalledOff || endsAt <= now;

/** Other posts can only be opened by a link from the organiser. */
export const isListed = ({ visibility = CampaignVisibility.ALL_USERS }: Post) =>
  visibility === CampaignVisibility.ALL_USERS;

const givenUp = [TicketInfo_State.CANCEL, TicketInfo_State.REFUND, TicketInfo_State.PARTIAL_REFUND];

export const isActive = ({ state }: Ticket) => !givenUp.includes(state);

/** `waiting` is sorted by the time of the payment: who paid first is the next to get a place. */
export function findTickets(
  { id }: Campaign,
  { tickets, orders }: CampaignDb,
): { taken: Ticket[]; waiting: Ticket[] } {
  const standing = tickets.filter((ticket) => ticket.campaignId === id && isActive(ticket));
  const isWaiting = ({ orderId }: Ticket) => orders.get(orderId)?.isWaiting ?? false;
  const paidAt = ({ orderId }: Ticket) => orders.get(orderId)?.paidAt || Number.MAX_SAFE_INTEGER;
  return {
    taken: standing.filter((ticket) => !isWaiting(ticket)),
    waiting: standing.filter(isWaiting).sort((first, second) => paidAt(first) - paidAt(second)),
  };
}

/** An unpaid ticket reserves a place, but its holder isn't a participant yet. */
export const isPaidFor = ({ orderId }: Ticket, { orders }: CampaignDb) =>
  orders.get(orderId)?.status === OrderStatus.Paid;

export const listPaidTickets = (campaign: Campaign, db: CampaignDb): Ticket[] =>
  findTickets(campaign, db).taken.filter((ticket) => isPaidFor(ticket, db));

export function countFreePlaces(campaign: Campaign, db: CampaignDb) {
  const { taken, waiting } = findTickets(campaign, db);
  return {
    free: Math.max(campaign.places - taken.length, 0),
    freeToWait: Math.max(campaign.waitingPlaces - waiting.length, 0),
  };
}

export const isMember = (clubId: string, personId: string, db: CampaignDb): boolean =>
  findMember(db, clubId, personId)?.state === ClubMemberState.JOINED;

/** Checks the blocks of the club, and groups that are for members only. */
export function mayJoin(
  { joinLimit, memberGroupIds = [], postId }: Campaign,
  personId: string,
  db: CampaignDb,
) {
  const { clubId = '' } = db.posts.get(postId) ?? {};
  if (isBlocked(db, clubId, personId)) return false;
  if (joinLimit === CampaignJoinLimit.CLUB_MEMBER) return isMember(clubId, personId, db);
  if (joinLimit !== CampaignJoinLimit.CLUB_MEMBER_GROUPS) return true;
  const { groupIds = [] } = findMember(db, clubId, personId) ?? {};
  return isMember(clubId, personId, db) && groupIds.some((id) => memberGroupIds.includes(id));
}
