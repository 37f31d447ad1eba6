import type { Coordinates } from '#/platform/location/geoPoint';
import { gatherMarkers } from '../gatherMarkers';
import { toMapPixels } from '../toMapPixels';

interface Placed {
  id: string;
  position: Coordinates;
}

/** The minimum distance of two markers with their labels, in pixels. */
const room = { width: 64, height: 72 };
/** Merged people need a larger distance to separate, so that markers don't flicker at the limit. */
const loyalty = 1.25;

/**
 * Merges people whose markers would overlap. Each group begins with the person who is shown. `before` are the last
 * groups.
 */
export function gatherPeople<Person extends Placed>(
  people: readonly Person[],
  zoom: number,
  before: readonly (readonly Placed[])[] = [],
): [Person, ...Person[]][] {
  const hosts = new Map(
    before.flatMap(([host, ...others]) => others.map(({ id }) => [id, host?.id])),
  );
  const faces = people.map((person) => ({ person, ...toMapPixels(person.position, zoom) }));
  const groups = gatherMarkers(faces, (host, face) => {
    const share = hosts.get(face.person.id) === host.person.id ? loyalty : 1;
    return (
      Math.abs(host.x - face.x) < room.width * share &&
      Math.abs(host.y - face.y) < room.height * share
    );
  });
  return groups.map(([host, ...others]) => [host.person, ...others.map(({ person }) => person)]);
}
