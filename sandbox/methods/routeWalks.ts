/*
 * Connects workouts with the routes they were walked on: route summaries for the caller, the walks
 * on a route, uploads of KML tracks, and people who are out nearby. Stored workouts supply the
 * walks, while the people nearby are derived from seeded random numbers and never stored.
 * Positions are handled as GCJ-02 pairs and converted to WGS-84 where a message asks for it.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { gcj02ToWgs84 } from '#/platform/location/datum';
import { TogetherService } from '#/proto/gen/together_pb';
import type { BasicProfileSchema } from '#/proto/gen/user_pb';
import type { Call } from '../call.ts';
import { readKml } from '../kml.ts';
import { describePosition, metresBetween, type Position } from '../map/ground.ts';
import { findPlaceAlong } from '../map/walks.ts';
import { drawLineAddress } from '../pictures/walk.ts';
import { seededRandom } from '../random.ts';
import { implement } from '../rpc.ts';
import { findRoute } from '../rules/routes.ts';
import { addTrack } from '../rules/workouts.ts';
import type { Person } from '../world/people.ts';
import { walkOf } from '../world/routes.ts';
import { chinaHour, chinaTime, days } from '../world/time.ts';
import type { Workout } from '../world/workouts.ts';
import { pageOf } from './paging.ts';
import { findOwnUpload } from './profiles.ts';
import { describeMember, toPosition, writeTrack } from './routes.ts';
import { describeWorkout } from './workouts.ts';

/** Older walks don't count as the person's last route. */
const recentPeriod = days(60);
const averageKilograms = 62;

export const routeWalkMethods = implement(TogetherService, {
  batchGetRouteSummary({ routeIds }, call) {
    const since = Date.now() - recentPeriod;
    // Filtered once for the whole batch; the summaries then only compare route ids. A workout that
    // started exactly at the limit is already too old.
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
        const activity = describeWorkout(workout, call);
        // A workout without a track of its own is shown along the route's path. The map image and
        // trackJson use the same points, so they can't disagree.
        const track = workout.track ?? walkOf(route).points;
        const activityMapImage = { url: call.link(drawLineAddress(track)) };
        // The spreads keep the other fields of the activity and its summary. The new summary has
        // to follow ...activity, or the old one would replace it.
        return {
          activity: { ...activity, summary: { ...activity.summary, activityMapImage } },
          creator: describeWalker(workout.personId, call),
          title: describeOccasion(workout),
          trackJson: writeTrack(track),
        };
      }),
      nextCursor,
    };
  },

  async uploadActivityFile({ routeId, objectId }, call) {
    // Looking the file up among the caller's own uploads comes first, so nothing is read or parsed
    // if that throws.
    const { id } = findOwnUpload(objectId, call);
    const track = readKml(String(await call.readUpload(id)));
    const workout = addTrack(call.database, routeId, call.person.id, track, Date.now());
    return { activity: describeWorkout(workout, call) };
  },

  /** People who are on a route, nearest first. `distance` is in metres. */
  listNearbyUser({ centerWgs84, distance, limit }, call) {
    const centre = toPosition(centerWgs84);
    if (!centre) return {};
    // The limit is applied last, after sorting, so it keeps the nearest people. Slicing earlier
    // would keep whoever comes first in the database.
    const near = listPeopleOut(call)
      .map((walker) => ({ ...walker, metres: metresBetween(centre, walker.at) }))
      .filter(({ metres }) => metres <= distance)
      .sort((one, other) => one.metres - other.metres)
      .slice(0, limit);
    return {
      centerWgs84,
      users: near.map(({ personId, at }) => {
        const pointGcj02 = describePosition(at);
        const { latitude, longitude } = gcj02ToWgs84(pointGcj02);
        return {
          pointWgs84: { latitude, longitude },
          pointGcj02,
          user: describeWalker(personId, call),
        };
      }),
    };
  },
});

/** The share of the sandbox's people who are on a route. */
const shareOutside = 0.35;

/**
 * Seeding with the person's id places the same person at the same spot on each call while the
 * routes stay the same. The draws must keep their order (chance, route, place), since another draw
 * in between would shift the later ones. The 60 people are taken before filtering, so at a share
 * of 0.35 about 21 are out.
 */
function listPeopleOut({ database, person }: Call): { personId: string; at: Position }[] {
  const routes = database.routes.all();
  return database.people
    .all()
    .slice(0, 60)
    .flatMap(({ id, deactivated }) => {
      const random = seededRandom(`out ${id}`);
      if (id === person.id || deactivated || !random.chance(shareOutside)) return [];
      const { points } = walkOf(random.pick(routes));
      return [{ personId: id, at: findPlaceAlong(points, random.between(0, 1)) }];
    });
}

export function describeWalker(
  personId: string,
  call: Call,
): MessageInitShape<typeof BasicProfileSchema> {
  const { id, nickname, avatarUrl, sign, gender } = describeMember(personId, call);
  // Both enums have the same numbers.
  return { id, nickname, avatarUrl, signature: sign, gender: gender as number };
}

/**
 * Each number is the hour at which its part ends, exclusive. The first match wins, so the entries
 * must stay in ascending order: hour 8 gives 清晨, hour 9 gives 上午.
 */
const partsOfDay = [
  [5, '凌晨'],
  [9, '清晨'],
  [12, '上午'],
  [18, '下午'],
  [24, '晚上'],
] as const;

/** "10月3日清晨的徒步". */
function describeOccasion({ startedAt }: Workout): string {
  const [, part] = partsOfDay.find(([end]) => chinaHour(startedAt) < end) ?? partsOfDay[0];
  // Noon in China is 04:00 UTC on the same date, so the UTC getters return the Chinese date. A
  // start at 06:30 on 3 October in China is still 2 October in UTC.
  const noon = new Date(chinaTime(startedAt, '12:00'));
  return `${noon.getUTCMonth() + 1}月${noon.getUTCDate()}日${part}的徒步`;
}

/** About 4 kJ for each kilogram and kilometre, plus the work of the climb at an efficiency of a quarter. */
function estimateWork(
  { metres, climb }: { metres: number; climb: number },
  { weightGram }: Person,
) {
  // A weight of 0 counts as not given and falls back to the average.
  const kilograms = weightGram / 1000 || averageKilograms;
  // Multiplying the climb by 4 accounts for the efficiency, dividing by 1000 turns joules into
  // kilojoules. For 62 kg, 10 km and 500 m of climb: 62 * (40 + 19.6) = 3695.2, rounded to 3695.
  return Math.round(kilograms * ((metres / 1000) * 4 + (climb * 9.8 * 4) / 1000));
}
