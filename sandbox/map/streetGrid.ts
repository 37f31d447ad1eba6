import { distanceBetween, type Position, wave } from './ground.ts';
import { knownPlaces } from './settlements.ts';

/**
 * All streets and paths lie on the lines of one bent grid over the whole land, so that any piece of it
 * can be drawn, and any way found, without the rest. A crossing has two whole numbers, eastwards and
 * northwards; numbers between them lie on the lines.
 */
export type Crossing = readonly [column: number, row: number];

const corner: Position = [118, 29];
/** Some 220 metres. */
const step: Position = [0.0023, 0.002];
const bend: Position = [0.0016, 0.0014];

/** No crossing lies farther from its place on an even grid, in steps. */
export const largestShift = 2;

/** A known place takes a crossing for itself and draws the lines around it along. */
interface Anchor {
  crossing: Crossing;
  shift: Position;
  place: (typeof knownPlaces)[number];
}

const anchorReach = 4;
const bucketSize = 8;
const bucketOf = (column: number, row: number) =>
  Math.floor(row / bucketSize) * 10_000 + Math.floor(column / bucketSize);

let anchors: { all: Anchor[]; buckets: Map<number, Anchor[]> } | undefined;

const bendAt = (column: number, row: number): Position => {
  const longitude = corner[0] + column * step[0];
  const latitude = corner[1] + row * step[1];
  return [
    longitude + bend[0] * wave(longitude * 40, latitude * 40),
    latitude + bend[1] * wave(latitude * 37, longitude * 41),
  ];
};

export function positionOf(column: number, row: number): Position {
  const [longitude, latitude] = bendAt(column, row);
  const near = setAnchors().buckets.get(bucketOf(column, row));
  if (!near) return [longitude, latitude];
  const pulls = near.map(({ crossing }) => pullOf(crossing, column, row));
  let [x, y] = [longitude, latitude];
  near.forEach(({ shift }, index) => {
    // Where another one's crossing is, this one has no say.
    const say = pulls.reduce(
      (product, pull, other) => product * (other === index ? pull : 1 - pull),
      1,
    );
    x += shift[0] * say;
    y += shift[1] * say;
  });
  return [x, y];
}

/** Where a position lies in the grid, within a small part of a step. */
export function locate(position: Position): Crossing {
  let [column, row] = [(position[0] - corner[0]) / step[0], (position[1] - corner[1]) / step[1]];
  for (let round = 0; round < 6; round++) {
    const [x, y] = positionOf(column, row);
    column += (position[0] - x) / step[0];
    row += (position[1] - y) / step[1];
  }
  return [column, row];
}

export const listAnchors = (): readonly Anchor[] => setAnchors().all;

function pullOf([column, row]: Crossing, atColumn: number, atRow: number): number {
  const far = Math.hypot(column - atColumn, row - atRow) / anchorReach;
  return far < 1 ? (1 - far) ** 2 * (1 + 2 * far) : 0;
}

function setAnchors() {
  if (anchors) return anchors;
  const all: Anchor[] = [];
  const buckets = new Map<number, Anchor[]>();
  const taken = new Set<string>();
  for (const place of knownPlaces) {
    const at: Position = [place.longitude, place.latitude];
    const crossing = findFreeCrossing(at, taken);
    taken.add(crossing.join());
    const [x, y] = bendAt(...crossing);
    const anchor = { crossing, shift: [at[0] - x, at[1] - y] as const, place };
    all.push(anchor);
    const touched = new Set(
      [-anchorReach, 0, anchorReach].flatMap((east) =>
        [-anchorReach, 0, anchorReach].map((north) =>
          bucketOf(crossing[0] + east, crossing[1] + north),
        ),
      ),
    );
    for (const bucket of touched) buckets.set(bucket, [...(buckets.get(bucket) ?? []), anchor]);
  }
  anchors = { all, buckets };
  return anchors;
}

function findFreeCrossing(at: Position, taken: ReadonlySet<string>): Crossing {
  const column = Math.round((at[0] - corner[0]) / step[0]);
  const row = Math.round((at[1] - corner[1]) / step[1]);
  const around = [-2, -1, 0, 1, 2];
  const [nearest] = around
    .flatMap((east) => around.map((north): Crossing => [column + east, row + north]))
    .filter((crossing) => !taken.has(crossing.join()))
    .map((crossing) => ({ crossing, far: distanceBetween(at, bendAt(...crossing)) }))
    .sort((one, other) => one.far - other.far);
  return (nearest as { crossing: Crossing }).crossing;
}
