import type { WayAnswer } from './answers.ts';
import { describePosition, distanceBetween, metresBetween, type Position } from './ground.ts';
import { findCityLand } from './settlements.ts';
import { type Crossing, locate, positionOf } from './streetGrid.ts';
import { findStreet, type Heading } from './streets.ts';

/** Max distance from a position to a street, in steps of the grid. */
const maxDetourSteps = 12;
/** The search ends after this many crossings: the way would be too long to walk. */
const maxCrossings = 40_000;

/** The point of a street that is nearest to a position. */
interface Entry {
  at: Position;
  street: string;
  points: readonly Position[];
  /** The index of the street's last point before it. */
  index: number;
  ends: readonly [Crossing, Crossing];
}

/** A part of a way, linked to the part before it. */
interface Piece {
  /** Undefined at the end of the way. */
  crossing?: Crossing;
  points: readonly Position[];
  walked: number;
  before?: Piece;
}

/** Finds the shortest way on foot between the streets next to two positions. */
export function findWay(from: Position, to: Position): WayAnswer {
  const [start, end] = [findEntry(from), findEntry(to)];
  const points = (start && end ? connect(start, end) : []).filter(
    // Removes the repeated point of a way that begins at a crossing.
    (point, index, all) => index === 0 || metresBetween(all[index - 1] as Position, point) > 0.1,
  );
  return {
    points: points.map(describePosition),
    metres: Math.round(measure(points, metresBetween)),
  };
}

function connect(start: Entry, end: Entry): readonly Position[] {
  if (start.street === end.street) return followStreet(start, end);

  const shortest = new Map<string, number>();
  /** Sorted: the piece with the shortest estimated way is the last. */
  const open: { piece: Piece; hope: number }[] = [];
  const add = (points: readonly Position[], crossing?: Crossing, before?: Piece) => {
    const walked = (before?.walked ?? 0) + measure(points, distanceBetween);
    const key = String(crossing);
    if (walked >= (shortest.get(key) ?? Number.POSITIVE_INFINITY)) return;
    shortest.set(key, walked);
    const hope = walked + (crossing ? distanceBetween(positionOf(...crossing), end.at) : 0);
    open.splice(findRank(open, hope), 0, { piece: { crossing, points, walked, before }, hope });
  };

  for (const [crossing, points] of listExits(start)) add(points, crossing);
  for (let count = 0; count < maxCrossings; count++) {
    const piece = open.pop()?.piece;
    if (!piece) return [];
    const { crossing } = piece;
    if (!crossing) return collectPoints(piece);
    if (piece.walked > (shortest.get(String(crossing)) ?? 0)) continue;
    for (const [exit, points] of listExits(end)) {
      if (String(exit) === String(crossing)) add(points.toReversed(), undefined, piece);
    }
    for (const [next, points] of listStreetsFrom(crossing)) add(points, next, piece);
  }
  return [];
}

/** Binary search in a list that is sorted from the largest to the smallest. */
function findRank(sorted: readonly { hope: number }[], hope: number): number {
  let [low, high] = [0, sorted.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((sorted[middle]?.hope ?? 0) > hope) low = middle + 1;
    else high = middle;
  }
  return low;
}

function listStreetsFrom([column, row]: Crossing): [Crossing, readonly Position[]][] {
  const forth = (heading: Heading) => findStreet(column, row, heading)?.points;
  const west = findStreet(column - 1, row, 'east')?.points.toReversed();
  const south = findStreet(column, row - 1, 'north')?.points.toReversed();
  const streets = [
    [[column + 1, row], forth('east')],
    [[column, row + 1], forth('north')],
    [[column - 1, row], west],
    [[column, row - 1], south],
  ] as const;
  return streets.flatMap(([crossing, points]) => (points ? [[crossing, points]] : []));
}

const listExits = ({ at, points, index, ends }: Entry): [Crossing, readonly Position[]][] => [
  [ends[0], [at, ...points.slice(0, index + 1).toReversed()]],
  [ends[1], [at, ...points.slice(index + 1)]],
];

function followStreet(start: Entry, end: Entry): readonly Position[] {
  if (start.index > end.index) return followStreet(end, start).toReversed();
  return [start.at, ...start.points.slice(start.index + 1, end.index + 1), end.at];
}

function collectPoints(last: Piece): Position[] {
  const pieces = [];
  for (let piece: Piece | undefined = last; piece; piece = piece.before) pieces.unshift(piece);
  // The first point of a piece is the last one of the piece before.
  return pieces.flatMap(({ points }, index) => (index === 0 ? points : points.slice(1)));
}

const measure = (
  points: readonly Position[],
  distance: (from: Position, to: Position) => number,
): number =>
  points.reduce((sum, point, index) => sum + distance(points[index - 1] ?? point, point), 0);

function findEntry(position: Position): Entry | undefined {
  if (!findCityLand(position)) return undefined;
  const [column, row] = locate(position).map(Math.floor) as [number, number];
  let nearest: Entry | undefined;
  // Search nearby first: in towns this is enough.
  for (const reach of [2, maxDetourSteps]) {
    for (let north = row - reach; north <= row + reach; north++) {
      for (let east = column - reach; east <= column + reach; east++) {
        for (const heading of ['east', 'north'] as const) {
          const points = findStreet(east, north, heading)?.points;
          if (!points) continue;
          const { at, index } = findNearestPoint(position, points);
          if (nearest && distanceBetween(position, nearest.at) <= distanceBetween(position, at))
            continue;
          const next: Crossing = heading === 'east' ? [east + 1, north] : [east, north + 1];
          const street = `${heading} ${east} ${north}`;
          nearest = { at, street, points, index, ends: [[east, north], next] };
        }
      }
    }
    if (nearest) return nearest;
  }
  return undefined;
}

function findNearestPoint(position: Position, points: readonly Position[]) {
  const feet = points.slice(1).map((end, index) => {
    const start = points[index] as Position;
    const [along, up] = [end[0] - start[0], end[1] - start[1]];
    const share =
      ((position[0] - start[0]) * along + (position[1] - start[1]) * up) / (along ** 2 + up ** 2);
    const within = Math.min(1, Math.max(0, share));
    return { at: [start[0] + along * within, start[1] + up * within] as const, index };
  });
  return feet.reduce((best, foot) =>
    distanceBetween(position, foot.at) < distanceBetween(position, best.at) ? foot : best,
  );
}
