/** Longitude and latitude in degrees, as the maps of China count (GCJ-02). */
export type Position = readonly [longitude: number, latitude: number];
export type Ring = readonly Position[];

export interface Frame {
  west: number;
  south: number;
  east: number;
  north: number;
}

/** A degree of longitude is that much shorter than one of latitude, all over this land. */
const longitudeShrink = 0.864;
const metresPerDegree = 111_195;

/** In degrees of latitude. */
export const distanceBetween = ([x, y]: Position, [otherX, otherY]: Position) =>
  Math.hypot((x - otherX) * longitudeShrink, y - otherY);

export const metresBetween = (from: Position, to: Position) =>
  distanceBetween(from, to) * metresPerDegree;

/** Smooth, between -1 and 1, and the same every time. */
export const wave = (x: number, y: number) =>
  0.55 * Math.sin(3.1 * x + 1.7 * y) +
  0.28 * Math.sin(7.3 * x - 5.9 * y + 2) +
  0.17 * Math.sin(13.7 * x + 11.1 * y + 5);

/** From 0 up to 1, the same for the same whole numbers. */
export function chanceAt(x: number, y: number, subject: number): number {
  let mixed = Math.imul(x, 0x27d4eb2d) ^ Math.imul(y, 0x165667b1) ^ Math.imul(subject, 0x9e3779b1);
  mixed = Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35);
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 4294967296;
}

/** An area whose edge is found quickly: for each strip of latitude it knows the sides that cross it. */
export class Area {
  readonly west: number;
  readonly east: number;
  readonly south: number;
  readonly north: number;
  private readonly strips: (readonly [Position, Position])[][] = [];

  constructor(readonly rings: readonly Ring[]) {
    const all = rings.flat();
    const longitudes = all.map(([longitude]) => longitude);
    const latitudes = all.map(([, latitude]) => latitude);
    this.west = Math.min(...longitudes);
    this.east = Math.max(...longitudes);
    this.south = Math.min(...latitudes);
    this.north = Math.max(...latitudes);
    for (const ring of rings) {
      ring.forEach((start, index) => {
        const end = ring[(index + 1) % ring.length] as Position;
        const [first, last] = [start[1], end[1]].sort((one, other) => one - other) as [
          number,
          number,
        ];
        for (let strip = this.stripOf(first); strip <= this.stripOf(last); strip++) {
          const sides = this.strips[strip] ?? [];
          sides.push([start, end]);
          this.strips[strip] = sides;
        }
      });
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

  /** Whether any part of it lies in a frame. */
  meets(frame: Frame): boolean {
    const { west, south, east, north } = frame;
    if (!this.isNear(frame)) return false;
    if (this.contains((west + east) / 2, (south + north) / 2)) return true;
    return this.strips.flat().some(([[x, y], [nextX, nextY]]) => {
      if (Math.max(x, nextX) < west || Math.min(x, nextX) > east) return false;
      if (Math.max(y, nextY) < south || Math.min(y, nextY) > north) return false;
      // A side that has all corners of the frame on one hand passes it by.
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
