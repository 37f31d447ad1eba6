/*
 * Follows one team through its life over HTTP: creation, invitation, shared activity, and the
 * founder's move to another team. The steps build on each other in one world, so their order
 * matters.
 */
import { expect, test } from 'vitest';
import { TeamService } from '#/proto/gen/team_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();

async function enter(cellphone: string) {
  const { sessionId, profile } = await logIn(sandbox.url, cellphone);
  return { id: profile?.id ?? '', teams: clientOf(sandbox.url, TeamService, sessionId) };
}

/**
 * Needs no session: the person is identified by the cellphone and the SMS code in the body.
 * Returns just the status, since the tests compare nothing else.
 */
async function accept(token: string, cellphone: string): Promise<number> {
  const body = JSON.stringify({ token, cellphone, smsCode: '1234' });
  const address = `${sandbox.url}/pages/accepted-team-invitation`;
  return (await fetch(address, { method: 'POST', body })).status;
}

test('an invitation brings a friend into the team, as long as its sender is in it', async () => {
  const [founder, friend, stranger] = [
    await enter('13800000001'),
    await enter('13800000002'),
    await enter('13800000003'),
  ];
  const { team } = await founder.teams.callCreateTeam({ routeId: 'jiuxi' });
  const teamId = team?.id ?? '';
  const { invitationToken } = await founder.teams.callCreateInvitation({ teamId });
  // An unknown token is refused even with a correct cellphone and code.
  expect(await accept('guessed', '13800000002')).toBe(404);
  expect(await accept(invitationToken, '13800000002')).toBe(200);
  expect((await friend.teams.callGetCurrentTeam({})).currentTeam).toEqual(team);

  // Only the friend reports activity, so the founder's count below must still be 0.
  await friend.teams.callUpdateActivitySummary({ teamId, distanceMeters: 1200, stepCount: 1800 });
  const { members } = await founder.teams.callListMembers({ teamId });
  expect(members.map(({ userProfile, stepCount }) => [userProfile?.id, stepCount])).toEqual([
    [founder.id, 0],
    [friend.id, 1800],
  ]);

  const refusal = { status: 403, code: 'NOT_IN_TEAM' };
  await expect(stranger.teams.callListMembers({ teamId })).rejects.toMatchObject(refusal);
  await expect(stranger.teams.callCreateInvitation({ teamId })).rejects.toMatchObject(refusal);
  // This request names no team. A caller who is in none gets the same refusal.
  await expect(stranger.teams.callUpdateTeamRoute({ routeId: 'yunqi' })).rejects.toMatchObject(
    refusal,
  );

  // A person is in one team at most.
  await founder.teams.callCreateTeam({ routeId: 'yunqi' });
  // The founder's second team took them out of the first, where the friend stays alone.
  expect((await friend.teams.callListMembers({ teamId })).members).toHaveLength(1);
  // The token worked before. It fails now because its sender has left, although the team still has
  // a member.
  expect(await accept(invitationToken, '13800000003')).toBe(404);
});
