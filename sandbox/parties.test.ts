/*
 * Follows a party from joining to its end through the sandbox's services, with a client for each
 * logged-in phone number. The first test plays the owner, a member and a stranger against each
 * other. The second removes someone through the campaign and looks for the effect in the party.
 */
import { expect, test } from 'vitest';
import { PartnerService, StatusOfPartner } from '#/proto/gen/partner_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();

/** The founder of the club whose badminton evening the visitors have joined. */
const owner = '13957100033';
const partyId = 'on-board';

async function enterAs(cellphone: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  return clientOf(sandbox.url, PartnerService, sessionId);
}

test('participants join the party, which only its owner manages and ends', async () => {
  const [organiser, member, stranger] = [
    await enterAs(owner),
    await enterAs('13800000002'),
    await enterAs('19900000001'),
  ];
  await expect(stranger.callJoinParty({ partyId })).rejects.toMatchObject({ status: 403 });
  await expect(stranger.callListAttendees({ partyId })).rejects.toMatchObject({ status: 403 });

  await member.callJoinParty({ partyId });
  const { party, attendee, partnerCount } = await member.callGetParty({ partyId });
  expect(party).toMatchObject({ chatRoomId: 'party-on-board', creatorUserId: expect.any(String) });
  // An empty cursor starts the list, and the creator has to come first. The second request goes on
  // from nextCursor, so the two pages together can match partnerCount only up to 60 attendees.
  const { items, nextCursor } = await member.callListAttendees({
    partyId,
    pagination: { cursor: '', limit: 10 },
  });
  expect(items[0]?.profile?.userId).toBe(party?.creatorUserId);
  const { items: others } = await member.callListAttendees({
    partyId,
    pagination: { cursor: nextCursor, limit: 50 },
  });
  expect(items.length + others.length).toBe(partnerCount);

  // The id is read once and used for both removals, so it has to stay the same when the member
  // joins again. The first removal leaves the way back open, the second bans.
  const removal = { attendeeId: attendee?.id, banUser: false };
  await expect(member.callKickOutAttendee(removal)).rejects.toMatchObject({ status: 403 });
  await organiser.callKickOutAttendee(removal);
  expect((await member.callGetParty({ partyId })).attendee).toBeUndefined();
  await member.callJoinParty({ partyId });
  await organiser.callKickOutAttendee({ ...removal, banUser: true });
  await expect(member.callJoinParty({ partyId })).rejects.toMatchObject({ status: 403 });

  // The owner can't leave, only end the party, which can still be read afterwards as closed.
  await expect(organiser.callLeaveParty({ partyId })).rejects.toMatchObject({ status: 403 });
  await organiser.callEndParty({ partyId });
  const { party: ended } = await organiser.callGetParty({ partyId });
  expect(ended?.status).toBe(StatusOfPartner.STATUS_CLOSED);
});

test('a participant who loses their place also leaves the party', async () => {
  const [{ sessionId }, { sessionId: friends }] = [
    await logIn(sandbox.url, owner),
    await logIn(sandbox.url, '13800000003'),
  ];
  const party = clientOf(sandbox.url, PartnerService, friends);
  await party.callJoinParty({ partyId });
  const { attendee } = await party.callGetParty({ partyId });
  // The campaign removes people by user id, not by attendee id, so it's read while the attendee
  // still exists.
  const userId = attendee?.user?.id;
  const organiser = clientOf(sandbox.url, PeltraService, sessionId);
  await organiser.callKickParticipant({ campaignId: 'on-board-1', userId, reason: '' });
  expect((await party.callGetParty({ partyId })).attendee).toBeUndefined();
});
