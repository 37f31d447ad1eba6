/*
 * Lets people found a team for a route, switch its route, invite others and share the figures of
 * their walk. The team rules find and change the team, acting for the caller, and the methods here
 * translate between them and the app's messages. A new route or new figures are stored first and
 * then told to the team as an event, using the team that the rule returned.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { type TeamSchema, TeamService } from '#/proto/gen/team_pb';
import type { Call } from '../call.ts';
import { changeTeam, tellTeam } from '../live/events.ts';
import { describePosition } from '../map/ground.ts';
import { implement } from '../rpc.ts';
import { positionsOf } from '../rules/positions.ts';
import { findRoute } from '../rules/routes.ts';
import {
  findTeamOf,
  foundTeam,
  invite,
  noteSummary,
  requireTeam,
  switchRoute,
  topicOfTeam,
} from '../rules/teams.ts';
import type { Team } from '../world/teams.ts';
import { pageOf } from './paging.ts';
import { describeWalker } from './routeWalks.ts';

export const teamMethods = implement(TeamService, {
  createTeam({ routeId }, { database, person }) {
    const { title } = findRoute(database, routeId);
    // The founding is handed to changeTeam as a function, so it doesn't happen here but when
    // changeTeam calls it. The title of the route becomes an argument of the new team.
    const found = () => foundTeam(database, person.id, routeId, title);
    return { team: describeTeam(changeTeam(database, person.id, found)) };
  },

  getCurrentTeam(_, { database, person }) {
    const team = findTeamOf(database, person.id);
    return { currentTeam: team && describeTeam(team) };
  },

  updateTeamRoute({ routeId }, { database, person }) {
    // The result isn't needed. The route is looked up before switchRoute so that a failing lookup
    // leaves the team as it was.
    findRoute(database, routeId);
    const team = switchRoute(database, person.id, routeId);
    tellTeam(database, team, person.id, { case: 'routeUpdated', value: { routeId } });
    return {};
  },

  createInvitation: ({ teamId }, { database, person }) => ({
    invitationToken: invite(database, person.id, teamId, Date.now()).id,
  }),

  listMembers({ teamId, pagination }, call) {
    const { memberIds, summaries } = requireTeam(call.database, call.person.id, teamId);
    // The index is kept as the sort key, which makes the pages follow the order of memberIds. With
    // it, pageOf needs nothing else about a member.
    const members = memberIds.map((id, index) => ({ id, index }));
    const { page, nextCursor } = pageOf(members, pagination, ({ index }) => [index]);
    return { members: page.map(({ id }) => describeMember(id, summaries[id], call)), nextCursor };
  },

  updateActivitySummary(request, { database, person }) {
    const { teamId, distanceMeters, workKilojoules, duration, stepCount } = request;
    // The figures are stored under the sandbox's own names, and a missing duration counts as 0
    // seconds. The event below carries the values as they came in the request instead.
    const team = noteSummary(database, person.id, teamId, {
      metres: distanceMeters,
      energy: workKilojoules,
      seconds: Number(duration?.seconds ?? 0n),
      steps: stepCount,
    });
    tellTeam(database, team, person.id, {
      case: 'teamMemberActivitySummaryUpdated',
      value: { distanceMeters, workKilojoules, duration, stepCount },
    });
    return {};
  },
});

const describeTeam = (team: Team): MessageInitShape<typeof TeamSchema> => ({
  id: team.id,
  name: team.name,
  currentRouteId: team.routeId,
  mqttSubscriptionTopic: topicOfTeam(team),
});

/**
 * A member may have no known position and no summary yet. The fields concerned are then left
 * undefined rather than set to 0. BigInt() throws on fractions, but noteSummary is given whole
 * seconds, as they come from a bigint.
 */
function describeMember(id: string, summary: Team['summaries'][string] | undefined, call: Call) {
  const whereabouts = positionsOf(call.database).find(id);
  return {
    userProfile: describeWalker(id, call),
    currentLocationGcj02: whereabouts && describePosition(whereabouts.at),
    distanceMeters: summary?.metres,
    workKilojoules: summary?.energy,
    duration: summary && { seconds: BigInt(summary.seconds) },
    stepCount: summary?.steps,
  };
}
