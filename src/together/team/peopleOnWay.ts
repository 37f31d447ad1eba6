/*
 * Turns teammates and strangers into the entries that the map shows. `listStrangers` picks people
 * from an event, converts their positions to GCJ-02 and passes them through `describePersonOnWay`,
 * which makes the texts for distance and speed. Teammates can go through the same function, so
 * both kinds read alike.
 */
import { wgs84ToGcj02 } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { EventNearbyUserUpdated } from '#/proto/gen/together_pb';
import type { BasicProfile } from '#/proto/gen/user_pb';
import { speedLabel } from '#/together/recording/shared/workoutTexts';
import { describeNearness } from '#/widgets/map/people/describeNearness';
import type { PersonOnMap } from '#/widgets/map/people/PeopleOnMap';

const maxStrangers = 20;

export function describePersonOnWay(
  { id, nickname, avatarUrl }: BasicProfile,
  { position, speed }: { position: Coordinates; speed: number | undefined },
  ownPosition: Coordinates | undefined,
): PersonOnMap {
  // Undefined without an own position. The checks below compare with undefined because 0 is a
  // valid distance and a valid speed.
  const metres = ownPosition && distanceKm(ownPosition, position) * 1000;
  return {
    id,
    name: nickname,
    avatarUrl,
    position,
    nearness: metres === undefined ? undefined : describeNearness(metres, 2),
    speed: speed === undefined ? undefined : speedLabel(speed),
  };
}

/** The strangers near the user, from the latest event. */
export function listStrangers(
  { nearbyUsers }: Pick<EventNearbyUserUpdated, 'nearbyUsers'>,
  ownId: string,
  ownPosition: Coordinates,
): PersonOnMap[] {
  // Keyed by id to drop duplicates: a later entry replaces the earlier one but keeps its place in
  // the order.
  const others = new Map(nearbyUsers.map((user) => [user.profile?.id ?? '', user]));
  others.delete(ownId);
  // Cut while the list is still in the event's order. After sorting by id, the limit would keep
  // the lowest ids instead of the nearest people.
  return [...others.values()]
    .slice(0, maxStrangers)
    .flatMap(({ profile, record }) => {
      // An empty array makes `flatMap` leave the person out.
      if (!profile || !record?.locationWgs84) return [];
      const position = wgs84ToGcj02(record.locationWgs84);
      if (distanceKm(ownPosition, position) === 0) return [];
      const speed = record.speedMetersPerSecond;
      return describePersonOnWay(profile, { position, speed }, ownPosition);
    })
    .sort(byId);
}

/** The backend sorts by distance, so the order changes. A fixed order keeps merged faces from swapping places. */
const byId = (one: PersonOnMap, other: PersonOnMap) => (one.id < other.id ? -1 : 1);
