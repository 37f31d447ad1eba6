/*
 * Shows a ticket offered by code and hands it to the friend who logs in. Both steps look the
 * ticket up by its code again, so it may be gone by the time the friend takes it.
 */
import { ApiError } from '../call.ts';
import { recognise } from '../methods/auth.ts';
import { leaveWithoutPlace } from '../rules/chat.ts';
import { takeTicket } from '../rules/orders.ts';
import type { WorldDatabase } from '../world/index.ts';

/** Describes the ticket that a friend gets with this code. */
export function describeOfferedTicket(
  { code }: { code: string },
  { tickets, campaigns, posts }: WorldDatabase,
) {
  const ticket = tickets.find((one) => one.code !== '' && one.code === code);
  // The lookup goes from ticket to campaign to post. If any link is missing, the result is the
  // same 404.
  const campaign = ticket && campaigns.get(ticket.campaignId);
  const post = campaign && posts.get(campaign.postId);
  if (!post) throw new ApiError(404, 'TICKET_TAKEN', '这张票已被领取或收回');
  const { title, startsAt, place, pictures } = post;
  const picture = pictures[0]?.path ?? '';
  return { title, group: campaign.groupName, startsAt, place: place.name, picture };
}

/** Logs the friend in and gives them the ticket. */
export function takeOfferedTicket(
  { code, cellphone, smsCode }: Record<'code' | 'cellphone' | 'smsCode', string>,
  database: WorldDatabase,
) {
  // The login comes first, so a failed one leaves the ticket with its owner.
  const friend = recognise(cellphone, smsCode, database);
  const { orderId } = takeTicket(database, code, friend.id, Date.now());
  const { campaignId = '', buyerId = '' } = database.orders.get(orderId) ?? {};
  // Must follow the transfer, since it concerns the buyer, who may now have no place left in the
  // campaign.
  leaveWithoutPlace(database, { campaignId, personId: buyerId }, Date.now());
  return { nickname: friend.nickname || '新朋友' };
}
