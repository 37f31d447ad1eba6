import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type ActivitySchema,
  ActivityState,
  ActivityType,
  TogetherService,
} from '#/proto/gen/together_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { findRoute } from '../rules/routes.ts';
import type { Person } from '../world/people.ts';
import { walkOf } from '../world/routes.ts';
import { days, toTimestamp } from '../world/time.ts';
import type { Workout } from '../world/workouts.ts';
import { pageOf } from './paging.ts';
import { describeMember, writeTrack } from './routes.ts';

/** For so long somebody remembers a route as the one they took last time. */
const recently = days(60);
const averageKilograms = 62;

export const routeWalkMethods = implement(TogetherService, {
  batchGetRouteSummary({ routeIds }, call) {
    const since = Date.now() - recently;
    const own = call.database.workouts.filter(
      ({ personId, startedAt }) => personId === call.person.id && startedAt > since,
    );
    return {
      summaries: routeIds.map((routeId) => ({
        routeId,
        isRecentlyUsed: own.some((workout) => workout.routeId === routeId),
        estimatedTotalWorkKilojoules: estimateWork(
          walkOf(findRoute(call.database, routeId)),
          call.person,
        ),
      })),
    };
  },

  listActivitiesByRoute({ routeId, pagination }, call) {
    const route = findRoute(call.database, routeId);
    const walks = call.database.workouts.filter((workout) => workout.routeId === routeId);
    const { page, nextCursor } = pageOf(walks, pagination, ({ startedAt }) => [-startedAt]);
    return {
      items: page.map((workout) => {
        const { id, nickname, avatarUrl, sign, gender } = describeMember(workout.personId, call);
        return {
          activity: describeWorkout(workout, call),
          creator: { id, nickname, avatarUrl, signature: sign, gender: gender as number },
          title: workout.title ?? route.title,
          trackJson: writeTrack(workout.track ?? walkOf(route).points),
        };
      }),
      nextCursor,
    };
  },
});

export const describeWorkout = (
  { id, startedAt, seconds, meters, climb, map, routeId }: Workout,
  call: Call,
): MessageInitShape<typeof ActivitySchema> => ({
  id,
  createTime: toTimestamp(startedAt),
  startTime: toTimestamp(startedAt),
  stopTime: toTimestamp(startedAt + seconds * 1000),
  type: routeId ? ActivityType.HIKING : undefined,
  state: ActivityState.STOPPED,
  routeId,
  summary: {
    totalDistanceMeters: meters,
    duration: { seconds: BigInt(seconds) },
    avgSpeedMetersPerSecond: meters / seconds,
    totalClimbMeters: climb,
    activityMapImage: { url: call.link(map) },
  },
});

/** Walking takes some 4 kJ for each kilogram and kilometre, and lifting it up a hill four times its work. */
function estimateWork(
  { metres, climb }: { metres: number; climb: number },
  { weightGram }: Person,
) {
  const kilograms = weightGram / 1000 || averageKilograms;
  return Math.round(kilograms * ((metres / 1000) * 4 + (climb * 9.8 * 4) / 1000));
}
