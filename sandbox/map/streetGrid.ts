import { distanceBetween, type Position, wave } from './ground.ts';
import { knownPlaces } from './settlements.ts';

/**
 * All streets and paths are on the lines of one bent grid over the whole land. So any part of it can be drawn, and any
 * way found, without the rest. A crossing is named by its column (eastwards) and its row (northwards).
 */
export type Crossing = readonly [column: number, row: number];

const corner: Position = [118, 29];
/** In degrees, about 220 metres. */
const step: Position = [0.0023, 0.002];
/**
 * Noise that bends the lines, so that the streets don't look like a chessboard: `swing` in degrees, `every` is the
 * frequency.
 */
const bends = [
  { swing: [0.0013, 0.0012], every: 40 },
  { swing: [0.0025, -0.0022], every: 9 },
  { swing: [-0.018, 0.016], every: 1.5 },
] as const;

/** A known place is moved onto a crossing, and bends the grid around it. */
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

function bendAt(column: number, row: number): Position {
  const longitude = corner[0] + column * step[0];
  const latitude = corner[1] + row * step[1];
  let [x, y] = [longitude, latitude];
  for (const { swing, every } of bends) {
    x += swing[0] * wave(longitude * every, latitude * every);
    y += swing[1] * wave(latitude * every, longitude * every);
  }
  return [x, y];
}

/** A cache, since each crossing is used by all streets and blocks around it. */
const kept = new Map<number, Position>();
const maxKept = 50_000;

export function positionOf(column: number, row: number): Position {
  const key = row * 10_000 + column;
  const known = kept.get(key);
  if (known) return known;
  if (kept.size >= maxKept) kept.clear();
  const position = pullAt(column, row);
  kept.set(key, position);
  return position;
}

/** Also works between crossings. */
function pullAt(column: number, row: number): Position {
  const [longitude, latitude] = bendAt(column, row);
  const near = setAnchors().buckets.get(bucketOf(column, row));
  if (!near) return [longitude, latitude];
  let [east, north, weights] = [0, 0, 1];
  for (const { crossing, shift } of near) {
    const pull = pullOf(crossing, column, row);
    // The crossing of an anchor is exactly at its place.
    if (pull === 1) return [longitude + shift[0], latitude + shift[1]];
    const weight = pull / (1 - pull);
    east += weight * shift[0];
    north += weight * shift[1];
    weights += weight;
  }
  return [longitude + east / weights, latitude + north / weights];
}

/** The inverse of `positionOf`, accurate to a small part of a step. */
export const locate = (position: Position): Crossing => invert(position, pullAt);

function invert(position: Position, place: (column: number, row: number) => Position): Crossing {
  let column = (position[0] - corner[0]) / step[0];
  let row = (position[1] - corner[1]) / step[1];
  for (let round = 0; round < 12; round++) {
    const [x, y] = place(column, row);
    column += (position[0] - x) / step[0];
    row += (position[1] - y) / step[1];
  }
  return [column, row];
}

export const listAnchors = (): readonly Anchor[] => setAnchors().all;

function pullOf([column, row]: Crossing, atColumn: number, atRow: number): number {
  const far = Math.sqrt((column - atColumn) ** 2 + (row - atRow) ** 2) / anchorReach;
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
  const [column, row] = invert(at, bendAt).map(Math.round) as [number, number];
  const around = [-2, -1, 0, 1, 2];
  const [nearest] = around
    .flatMap((east) => around.map((north): Crossing => [column + east, row + north]))
    .filter((crossing) => !taken.has(crossing.join()))
    .map((crossing) => ({ crossing, far: distanceBetween(at, bendAt(...crossing)) }))
    .sort((one, other) => one.far - other.far);
  return (nearest as { crossing: Crossing }).crossing;
}
