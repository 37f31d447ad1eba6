import { contours } from 'd3-contour';
import { hasHills, heightAt } from './hills.ts';
import { extent, type Point, reachesTile, type TileFrame } from './tileFrame.ts';
import { listWater } from './water.ts';

/** In metres: higher land has woods. */
const woodHeight = 25;
/** Cells that are measured outside the tile, so that lines continue in the next one. */
const beyond = 2;

export interface Relief {
  woods: Point[][][];
  contours: { height: number; line: Point[] }[];
}

/** Woods and contour lines of a tile. */
export function drawRelief(frame: TileFrame): Relief {
  if (!hasHills(frame)) return { woods: [], contours: [] };
  const cells = countCells(frame.zoom);
  const side = cells + 2 * beyond + 1;
  const unit = extent / cells;
  const heights = new Float64Array(side * side);
  const lakes = listWater().filter(({ area, bridges }) => bridges === 'none' && area.isNear(frame));
  let highest = 0;
  for (let row = 0; row < side; row++) {
    for (let column = 0; column < side; column++) {
      const at = frame.positionOf((column - beyond) * unit, (row - beyond) * unit);
      const height = lakes.some(({ area }) => area.contains(...at)) ? 0 : heightAt(at);
      heights[row * side + column] = height;
      highest = Math.max(highest, height);
    }
  }
  if (highest <= woodHeight) return { woods: [], contours: [] };

  // `contours` counts from the corners of its cells, but the heights are measured at their centres.
  const toPoint = ([x = 0, y = 0]: number[]): Point => [
    Math.round((x - 0.5 - beyond) * unit),
    Math.round((y - 0.5 - beyond) * unit),
  ];
  const step = findStep(frame.zoom);
  const levels = Array.from(
    { length: Math.floor(highest / step) },
    (_, index) => (index + 1) * step,
  );
  const draw = contours().size([side, side]);
  const values = heights as unknown as number[];
  return {
    woods: draw
      .contour(values, woodHeight)
      .coordinates.map((rings) => rings.map((ring) => ring.map(toPoint))),
    contours: levels.flatMap((height) =>
      draw
        .contour(values, height)
        .coordinates.flat()
        .flatMap((ring) => cutLine(ring.map(toPoint)))
        .map((line) => ({ height, line })),
    ),
  };
}

/** The number of cells along each side of a tile. Hills are small at low zooms. */
function countCells(zoom: number): number {
  if (zoom < 10) return 96;
  if (zoom < 13) return 48;
  return zoom < 14 ? 24 : 16;
}

/** Metres between two contour lines. Infinite, so without lines, at low zooms. */
function findStep(zoom: number): number {
  if (zoom < 11) return Number.POSITIVE_INFINITY;
  if (zoom < 13) return 100;
  return zoom < 14 ? 50 : 20;
}

/**
 * Returns the parts of a line inside the tile. `contours` closes lines along the edge, which isn't part of the land.
 */
function cutLine(line: readonly Point[]): Point[][] {
  const parts: Point[][] = [];
  let part: Point[] = [];
  line.slice(1).forEach((end, index) => {
    const start = line[index] as Point;
    if (reachesTile([start, end])) {
      if (part.length === 0) part.push(start);
      part.push(end);
    } else if (part.length > 0) {
      parts.push(part);
      part = [];
    }
  });
  if (part.length > 0) parts.push(part);
  return parts;
}
