import type { Coordinates } from '#/platform/location/geoPoint';
import { gatherMarkers } from '../gatherMarkers';
import { toMapPixels } from '../toMapPixels';

interface Placed {
  id: string;
  position: Coordinates;
}

/** Pixels from one face to the next that leave both their labels. */
const room = { width: 64, height: 72 };
/** Who stands together stays so a little longer, and nobody flickers on the border. */
const loyalty = 1.25;

/**
 * People whose faces would lie over each other on the map stand as one: the first of them in the list, with
 * the others behind. `before` are the groups as they were until now.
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
