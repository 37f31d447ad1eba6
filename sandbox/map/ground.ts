/** In degrees, GCJ-02. */
export type Position = readonly [longitude: number, latitude: number];
export type Ring = readonly Position[];

export interface Frame {
  west: number;
  south: number;
  east: number;
  north: number;
}

/** The length of a degree of longitude, relative to one of latitude. Precise enough for the whole land. */
const longitudeShrink = 0.864;
const metresPerDegree = 111_195;

/** In degrees of latitude. Avoids `Math.hypot`, which is ten times as slow: this runs millions of times. */
export function distanceBetween(from: Position, to: Position): number {
  const east = (from[0] - to[0]) * longitudeShrink;
  const north = from[1] - to[1];
  return Math.sqrt(east * east + north * north);
}

export const metresBetween = (from: Position, to: Position) =>
  distanceBetween(from, to) * metresPerDegree;

/** Rounded to a tenth of a metre. */
export const describePosition = ([longitude, latitude]: Position) => ({
  latitude: Number(latitude.toFixed(6)),
  longitude: Number(longitude.toFixed(6)),
});

/** Smooth noise between -1 and 1, always the same for the same position. */
export const wave = (x: number, y: number) =>
  0.55 * Math.sin(3.1 * x + 1.7 * y) +
  0.28 * Math.sin(7.3 * x - 5.9 * y + 2) +
  0.17 * Math.sin(13.7 * x + 11.1 * y + 5);

/** A random number from 0 to 1, always the same for the same whole numbers. */
export function chanceAt(x: number, y: number, subject: number): number {
  let mixed = Math.imul(x, 0x27d4eb2d) ^ Math.imul(y, 0x165667b1) ^ Math.imul(subject, 0x9e3779b1);
  mixed = Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35);
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 4294967296;
}

type Side = readonly [Position, Position];

/** A polygon with a fast lookup: its sides are indexed by strips of latitude. */
export class Area {
  readonly west: number;
  readonly east: number;
  readonly south: number;
  readonly north: number;
  private readonly strips: Side[][] = [];

  constructor(readonly rings: readonly Ring[]) {
    const all = rings.flat();
    const longitudes = all.map(([longitude]) => longitude);
    const latitudes = all.map(([, latitude]) => latitude);
    this.west = Math.min(...longitudes);
    this.east = Math.max(...longitudes);
    this.south = Math.min(...latitudes);
    this.north = Math.max(...latitudes);
    const sides = rings.flatMap((ring) =>
      ring.map((start, index): Side => [start, ring[(index + 1) % ring.length] as Position]),
    );
    for (const side of sides) {
      const [first, last] = side.map(([, latitude]) => this.stripOf(latitude)) as [number, number];
      for (let strip = Math.min(first, last); strip <= Math.max(first, last); strip++) {
        const known = this.strips[strip];
        if (known) known.push(side);
        else this.strips[strip] = [side];
      }
    }
  }

  contains(longitude: number, latitude: number): boolean {
    if (longitude < this.west || longitude > this.east) return false;
    let isInside = false;
    for (const [[x, y], [nextX, nextY]] of this.strips[this.stripOf(latitude)] ?? []) {
      if (y > latitude === nextY > latitude) continue;
      if (longitude < x + ((latitude - y) / (nextY - y)) * (nextX - x)) isInside = !isInside;
    }
    return isInside;
  }

  /** Whether the area and the frame overlap. */
  meets(frame: Frame): boolean {
    const { west, south, east, north } = frame;
    if (!this.isNear(frame)) return false;
    if (this.contains((west + east) / 2, (south + north) / 2)) return true;
    // Only sides in the frame's strips can cross it.
    const strips = this.strips.slice(Math.max(0, this.stripOf(south)), this.stripOf(north) + 1);
    return strips.flat().some(([[x, y], [nextX, nextY]]) => {
      if ((x < west && nextX < west) || (x > east && nextX > east)) return false;
      if ((y < south && nextY < south) || (y > north && nextY > north)) return false;
      // A side with all corners of the frame on the same side of it doesn't cross the frame.
      const hands = [west, east].flatMap((longitude) =>
        [south, north].map(
          (latitude) => (nextX - x) * (latitude - y) > (nextY - y) * (longitude - x),
        ),
      );
      return new Set(hands).size > 1;
    });
  }

  isNear({ west, south, east, north }: Frame): boolean {
    return west <= this.east && east >= this.west && south <= this.north && north >= this.south;
  }

  private stripOf(latitude: number): number {
    return Math.floor((latitude - this.south) / 0.005);
  }
}

/** Caches the result of `look` for each square of the land. */
export function rememberSquares<T>(look: (square: Frame) => T): (position: Position) => T {
  const side = 0.02;
  const known = new Map<number, T>();
  return ([longitude, latitude]) => {
    const [column, row] = [Math.floor(longitude / side), Math.floor(latitude / side)];
    const key = row * 100_000 + column;
    let found = known.get(key);
    if (found === undefined) {
      const [west, south] = [column * side, row * side];
      found = look({ west, south, east: west + side, north: south + side });
      known.set(key, found);
    }
    return found;
  };
}
