/*
 * Checks for which team `inviteToTeam` opens the invitation sheet, and which team the user is in
 * afterwards. The fake backend holds one team at most, and creating another replaces it, as
 * leaving would. The cases set this team and the answer to the dialog, then read the team's id
 * from the call of the mocked `openTeamInvite`.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { navigation } from '#/navigation/navigator';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { openTeamInvite } from '../routes';
import { inviteToTeam } from './inviteToTeam';

interface Team {
  id: string;
  currentRouteId: string;
}

/**
 * Vitest moves `vi.mock` above the imports, so the state that its factory uses has to be hoisted
 * as well.
 */
const backend = vi.hoisted(() => ({ team: undefined as Team | undefined, isAnswerLost: false }));
vi.mock('#/data/clients', () => ({
  routeClient: () => ({ callGetRoute: async () => ({ route: { title: '后山' } }) }),
  teamClient: () => ({
    callGetCurrentTeam: async () => ({ currentTeam: backend.team }),
    callCreateTeam: async ({ routeId }: { routeId: string }) => {
      // Stored before the error is thrown: the team exists although the caller never gets the
      // answer, and asking again finds it.
      backend.team = { id: 'new', currentRouteId: routeId };
      if (backend.isAnswerLost) throw new Error('no answer');
      return { team: backend.team };
    },
  }),
}));
vi.mock('../routes');
vi.mock('#/widgets/dialog/confirmDialog');

beforeEach(() => vi.clearAllMocks());

it.each([
  { what: 'a new team', team: undefined, invitedTo: 'new' },
  { what: 'a new team, also after a lost answer', isAnswerLost: true, invitedTo: 'new' },
  { what: 'the team that was joined on another phone', team: 'hill', invitedTo: 'old' },
  { what: 'nothing, to stay in the team of another route', team: 'lake', invitedTo: undefined },
  { what: 'a new team in place of the other one', team: 'lake', leaves: true, invitedTo: 'new' },
  {
    what: 'the own team during a workout without a route',
    team: 'lake',
    routeId: undefined,
    invitedTo: 'old',
  },
])('invites to $what', async ({ team, isAnswerLost = false, leaves, invitedTo, ...args }) => {
  // `team` in the table is the route of the existing team, whose id is always `old`. So `hill`
  // matches the requested route, while `lake` is another one.
  backend.team = team ? { id: 'old', currentRouteId: team } : undefined;
  backend.isAnswerLost = isAnswerLost;
  vi.mocked(showConfirmDialog).mockResolvedValue(leaves ? 'right' : 'left');
  // `in` tells a `routeId` that is given as undefined from one that is left out. The last case
  // thus asks without a route, the others for `hill`.
  await inviteToTeam('routeId' in args ? args.routeId : 'hill');
  const teamIds = vi.mocked(openTeamInvite).mock.calls.map(([{ teamId }]) => teamId);
  expect(teamIds).toEqual(invitedTo ? [invitedTo] : []);
  expect(backend.team?.id).toBe(invitedTo ?? 'old');
});

it('makes no team and opens nothing if the user goes elsewhere meanwhile', async () => {
  backend.team = undefined;
  const getPages = vi.spyOn(navigation, 'getPages');
  const invitation = inviteToTeam('hill');
  // `inviteToTeam` has already run up to its first `await` and remembered the place, so this
  // changes the page only for its later checks.
  getPages.mockReturnValue([{ state: { location: '/search' } }] as never);
  await invitation;
  getPages.mockRestore();
  expect(openTeamInvite).not.toHaveBeenCalled();
  expect(backend.team).toBeUndefined();
});
