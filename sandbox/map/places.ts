import type { PlaceAnswer } from './answers.ts';
import { drawBlock } from './blocks.ts';
import { describePosition, distanceBetween, type Position } from './ground.ts';
import { knownPlaces, settlements } from './settlements.ts';
import { locate } from './streetGrid.ts';

const answerLength = 20;

let known: readonly PlaceAnswer[] | undefined;

/** The nearest places first, however far they are. */
export function searchPlaces(at: Position, keyword: string): PlaceAnswer[] {
  known ??= listPlaces();
  const words = keyword.trim().toLowerCase().split(/\s+/);
  return known
    .filter(({ name, address }) => {
      const text = `${name} ${address}`.toLowerCase();
      return words.every((word) => text.includes(word));
    })
    .map((place) => ({ place, far: distanceBetween(at, [place.longitude, place.latitude]) }))
    .sort((one, other) => one.far - other.far)
    .slice(0, answerLength)
    .map(({ place }) => place);
}

export function findPlace(id: string): PlaceAnswer | undefined {
  known ??= listPlaces();
  return known.find(({ uid }) => uid === id);
}

function listPlaces(): PlaceAnswer[] {
  const places = new Map<string, PlaceAnswer>();
  knownPlaces.forEach(({ name, address, latitude, longitude }, index) => {
    const uid = `known-${index}`;
    places.set(uid, { uid, name, address, latitude, longitude });
  });
  for (const { at, reach } of settlements) {
    const [column, row] = locate(at).map(Math.round) as [number, number];
    const steps = Math.ceil(reach / 0.002) + 1;
    for (let north = -steps; north <= steps; north++) {
      for (let east = -steps; east <= steps; east++) {
        const place = drawBlock(column + east, row + north)?.place;
        if (!place || places.has(place.uid)) continue;
        const { uid, name, address } = place;
        places.set(uid, { uid, name, address, ...describePosition(place.at) });
      }
    }
  }
  return [...places.values()];
}
