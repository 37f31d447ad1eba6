/*
 * Answers questions about the people of a campaign: the caller's own tickets, the public summary,
 * and the lists and actions for club staff. The staff methods go through `findOwnCampaign` before
 * they read or change anything else, while the others are open to callers who aren't staff.
 * Tickets come from the rules modules and are grouped by holder here, so some results count
 * tickets and others count people. `describeAttendance`, `listAvatars` and `listOwnStatuses` are
 * exported because the campaign descriptions are built from them too.
 */
import { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { ParticipantSignInStatus, PlatformSource } from '#/proto/gen/peltra/participant_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { countCharacters } from '#/widgets/input/fitInsertion';
import { ApiError, type Call } from '../call.ts';
import { seededRandom } from '../random.ts';
import { implement } from '../rpc.ts';
import { findTickets, hasBegun, isPaidFor, listPaidTickets, mayJoin } from '../rules/campaigns.ts';
import { leaveWithoutPlace } from '../rules/chat.ts';
import { listTicketsOf, remindToSignIn, removeParticipant } from '../rules/orders.ts';
import type { Campaign, Post } from '../world/campaigns.ts';
import { OrderStatus, type Ticket } from '../world/orders.ts';
import type { Person } from '../world/people.ts';
import { findCampaign, findPost, listGroups } from './campaignState.ts';
import { checkIsStaff } from './clubs.ts';
import { describePerson } from './profiles.ts';

const maxReasonLength = 40;

/** Throws unless the caller manages the club. */
function findOwnCampaign(id: string, call: Call): Campaign {
  // The right to act is checked against the club of the post that the campaign belongs to, so both
  // lookups must succeed first. An unknown campaign or post ends in a 404 before the staff check.
  const campaign = findCampaign(id, call);
  checkIsStaff(findPost(campaign.postId, call).clubId, call);
  return campaign;
}

/** The number of tickets for each holder. */
function countByHolder(tickets: readonly Ticket[], { database }: Call): Map<Person, number> {
  // The keys are `Person` objects, so grouping relies on `people.get` giving the same object for
  // the same id. A `Map` keeps insertion order: tickets of A, B, A give A 2, then B 1.
  const counts = new Map<Person, number>();
  for (const { holderId } of tickets) {
    const holder = database.people.get(holderId);
    // Tickets whose holder isn't in the database are left out, so the counts can add up to less
    // than `tickets.length`.
    if (holder) counts.set(holder, (counts.get(holder) ?? 0) + 1);
  }
  return counts;
}

export const describeAttendance = (tickets: readonly Ticket[], call: Call) =>
  [...countByHolder(tickets, call)].map(([person, ticketNumber]) => ({
    user: describePerson(person, call),
    ticketNumber,
  }));

/**
 * Shows one avatar for each person, not for each ticket, and stops at five. Seven tickets held by
 * two people give two avatars.
 */
export const listAvatars = (tickets: readonly Ticket[], call: Call): string[] =>
  [...countByHolder(tickets, call).keys()].slice(0, 5).map(({ avatar }) => call.link(avatar));

/** The caller's state in a campaign, once for each ticket that they hold. Empty without a ticket. */
export function listOwnStatuses(campaign: Campaign, post: Post, call: Call) {
  const { database, person } = call;
  const { taken, waiting } = findTickets(campaign, database);
  // Taken tickets come before waiting ones. `getCampaign` uses just the first status, so a real
  // place wins over a place in the queue.
  const own = [...taken, ...waiting].filter(({ holderId }) => holderId === person.id);
  return own.map(({ orderId, participationId, state }) => {
    const order = database.orders.get(orderId);
    // Without a participation there is no policy number and `insuranceInfo` stays undefined, which
    // `getCampaign` reports as not insured.
    const policyNo = database.participations.get(participationId)?.policyNo;
    const isPaid = order?.status === OrderStatus.Paid;
    const isOverbook = order?.isWaiting ?? false;
    // True only when the order exists, is paid and isn't a waiting one. That also proves to the
    // compiler that `order` is defined where `couldTransferOut` reads `order.buyerId`. A holder
    // whose ticket was bought by somebody else can't transfer it.
    const isJoined = isPaid && !isOverbook;
    return {
      campaignId: campaign.id,
      isParticipated: true,
      isPaid,
      isInsuranceAvailable:
        isJoined &&
        state === TicketInfo_State.RECEIVED &&
        !hasBegun(post) &&
        campaign.insurancePlan !== InsurancePlanCode.WITH_OUT,
      insuranceInfo: policyNo ? { policyNo } : undefined,
      orderId,
      participantId: participationId,
      isOverbook,
      isJoined,
      groupName: campaign.groupName,
      couldTransferOut:
        isJoined &&
        order.buyerId === person.id &&
        state === TicketInfo_State.RECEIVED &&
        !hasBegun(post),
    };
  });
}

export const campaignPeopleMethods = implement(PeltraService, {
  listParticipantStatus({ campaignIds }, call) {
    return {
      items: campaignIds.flatMap((id) => {
        // One unknown id fails the whole request with a 404. A campaign where the caller holds no
        // ticket adds nothing, and one where they hold two adds two items.
        const campaign = findCampaign(id, call);
        return listOwnStatuses(campaign, findPost(campaign.postId, call), call);
      }),
    };
  },

  couldJoinCampaigns({ campaignIds }, call) {
    return {
      items: campaignIds.map((campaignId) => ({
        campaignId,
        couldJoin: mayJoin(findCampaign(campaignId, call), call.person.id, call.database),
      })),
    };
  },

  getActivityParticipantsSummary({ choice }, call) {
    // A campaign id narrows the summary to that one group. Otherwise the value is taken as a post
    // id, and the groups of the post that aren't removed are summed up.
    const campaigns =
      choice.case === 'campaignId'
        ? [findCampaign(choice.value, call)]
        : listGroups(findPost(choice.value ?? '', call), call);
    // `participantsCount` and the text count tickets, while the avatars stand for people, so two
    // friends with five tickets read as 5 beside two pictures.
    const tickets = campaigns.flatMap((campaign) => listPaidTickets(campaign, call.database));
    return {
      content: tickets.length > 0 ? `${tickets.length}人已上车` : '',
      avatarUrls: listAvatars(tickets, call),
      participantsCount: tickets.length,
      favoriteCount: call.database.favorites.filter(({ targetId }) => targetId === choice.value)
        .length,
    };
  },

  listCampaignParticipants({ campaignId }, call) {
    const campaign = findOwnCampaign(campaignId, call);
    // Gives one row for each paid ticket, so a person with two tickets appears twice, each time
    // with that ticket's own sign-in status. Of the phone number, only the last four digits are
    // sent.
    const participants = listPaidTickets(campaign, call.database).flatMap((ticket) => {
      const person = call.database.people.get(ticket.holderId);
      const participation = call.database.participations.get(ticket.participationId);
      // A ticket without its person or participation is skipped, and is then missing from
      // `signedInCount` as well, since that is counted from the finished rows.
      if (!person || !participation) return [];
      return {
        user: describePerson(person, call),
        status: participation.signIn,
        participantInfo: person.sign,
        hasInsurance: participation.policyNo !== '',
        participantId: participation.id,
        cellphoneTail: person.cellphone.slice(-4),
        platformSource: PlatformSource.PELTRA,
      };
    });
    const isSigned = ParticipantSignInStatus.SIGNED;
    return {
      participants,
      signedInCount: participants.filter(({ status }) => status === isSigned).length,
    };
  },

  listWaitingParticipants({ campaignId }, call) {
    const campaign = findOwnCampaign(campaignId, call);
    const { waiting } = findTickets(campaign, call.database);
    // The queue can hold tickets that aren't paid for, and these stay hidden from staff.
    // `describeAttendance` then merges several tickets of one person into a single entry, whose
    // ticket number is dropped.
    const paid = waiting.filter((ticket) => isPaidFor(ticket, call.database));
    return { items: describeAttendance(paid, call).map(({ user }) => ({ user })) };
  },

  kickParticipant({ campaignId, userId, reason }, call) {
    findOwnCampaign(campaignId, call);
    // A reason of exactly 40 characters passes and 41 are refused. Both this check and the staff
    // check run before the first change, so a request that they refuse leaves the database as it
    // was.
    if (countCharacters(reason) > maxReasonLength) {
      throw new ApiError(400, 'REASON_TOO_LONG', `理由最多${maxReasonLength}个字`);
    }
    const who = { campaignId, personId: userId };
    // The participant is removed first, and `leaveWithoutPlace` then runs for the same campaign
    // and person on the data left by the removal.
    removeParticipant(call.database, { ...who, reason }, Date.now());
    leaveWithoutPlace(call.database, who, Date.now());
    return {};
  },

  notifyToSignIn({ campaignId, userId }, call) {
    findOwnCampaign(campaignId, call);
    remindToSignIn(call.database, { campaignId, personId: userId }, Date.now());
    return {};
  },

  /** Without `callerPhone`, the number of the caller's account is connected. */
  bindPrivacyNumber({ campaignId, userId, callerPhone }, call) {
    findOwnCampaign(campaignId, call);
    listTicketsOf(call.database, campaignId, userId);
    // Accepts exactly 11 digits that start with 1. An empty number skips the check and is replaced
    // by the account's number below.
    if (callerPhone && !/^1\d{10}$/.test(callerPhone)) {
      throw new ApiError(400, 'BAD_CELLPHONE', '请填写正确的手机号');
    }
    const caller = callerPhone || call.person.cellphone;
    // The seed is made of both ends of the call, so the same caller and user get the same number
    // again without storing it. The range keeps the random part at eight digits, which makes 11
    // with the prefix.
    const random = seededRandom(`call from ${caller} to ${userId}`);
    return { privacyNumber: `170${random.integer(10_000_000, 99_999_999)}` };
  },
});
