import type { Frame, Position } from './ground.ts';

/** At higher zooms, the map enlarges the tiles of this one. */
export const maxZoom = 14;

/** The size of a tile in its own units. */
export const extent = 4096;
/** Shapes that are this near to a tile are drawn in it, too, so that lines don't end at its edge. */
const margin = 64;

export type Point = [x: number, y: number];

export interface Feature {
  type: 1 | 2 | 3;
  /** Points, or a list of lines or rings. */
  geometry: Point[] | Point[][];
  tags: Record<string, string | number | boolean>;
}

/** The area of a tile. Converts positions to the tile's units. */
export class TileFrame implements Frame {
  readonly west: number;
  readonly east: number;
  readonly north: number;
  readonly south: number;

  constructor(
    readonly zoom: number,
    private readonly column: number,
    private readonly row: number,
  ) {
    [this.west, this.north] = this.positionOf(0, 0);
    [this.east, this.south] = this.positionOf(extent, extent);
  }

  pointOf([longitude, latitude]: Position): Point {
    const sine = Math.sin((latitude * Math.PI) / 180);
    const x = longitude / 360 + 0.5;
    const y = 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI);
    const scale = 2 ** this.zoom;
    return [
      Math.round((x * scale - this.column) * extent),
      Math.round((y * scale - this.row) * extent),
    ];
  }

  positionOf(x: number, y: number): Position {
    const scale = 2 ** this.zoom;
    const turn = Math.PI * (1 - (2 * (this.row + y / extent)) / scale);
    return [
      ((this.column + x / extent) / scale - 0.5) * 360,
      (Math.atan(Math.sinh(turn)) * 180) / Math.PI,
    ];
  }
}

/** Whether the bounding box of the points overlaps the tile. */
export function reachesTile(points: readonly Point[]): boolean {
  let [west, north] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  let [east, south] = [Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY];
  for (const [x, y] of points) {
    west = Math.min(west, x);
    east = Math.max(east, x);
    north = Math.min(north, y);
    south = Math.max(south, y);
  }
  return east >= -margin && west <= extent + margin && south >= -margin && north <= extent + margin;
}
