import { wgs84ToGcj02 } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { EventNearbyUserUpdated } from '#/proto/gen/together_pb';
import type { BasicProfile } from '#/proto/gen/user_pb';
import { speedLabel } from '#/together/recording/shared/workoutTexts';
import { describeNearness } from '#/widgets/map/people/describeNearness';
import type { PersonOnMap } from '#/widgets/map/people/PeopleOnMap';

const mostStrangers = 20;

/** Somebody as the map of a workout shows them. */
export function describePersonOnWay(
  { id, nickname, avatarUrl }: BasicProfile,
  { position, speed }: { position: Coordinates; speed: number | undefined },
  ownPosition: Coordinates | undefined,
): PersonOnMap {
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

/** The strangers that a workout's map shows, of those whom the backend has told of last. */
export function listStrangers(
  { nearbyUsers }: Pick<EventNearbyUserUpdated, 'nearbyUsers'>,
  ownId: string,
  ownPosition: Coordinates,
): PersonOnMap[] {
  const others = new Map(nearbyUsers.map((user) => [user.profile?.id ?? '', user]));
  others.delete(ownId);
  return [...others.values()]
    .slice(0, mostStrangers)
    .flatMap(({ profile, record }) => {
      if (!profile || !record?.locationWgs84) return [];
      const position = wgs84ToGcj02(record.locationWgs84);
      if (distanceKm(ownPosition, position) === 0) return [];
      const speed = record.speedMetersPerSecond;
      return describePersonOnWay(profile, { position, speed }, ownPosition);
    })
    .sort(byId);
}

/** The nearest come first, so the order changes: those who share a place on the map would take turns. */
const byId = (one: PersonOnMap, other: PersonOnMap) => (one.id < other.id ? -1 : 1);
