/*
 * Turns the street grid into line features for one tile. The tile's outline is located on the grid
 * to find which columns and rows it needs; each chosen row is then followed eastwards and each
 * column northwards, asking for one street piece per step. Pieces that continue each other are
 * joined and then thinned. The zoom decides how many lines are followed, how long the steps are
 * and which kinds of street appear.
 */
import { locate } from './streetGrid.ts';
import { findStreet, mainLines, type Street, streetLines } from './streets.ts';
import { extent, type Feature, type Point, reachesTile, type TileFrame } from './tileFrame.ts';

const firstZooms = { main: 8, street: 12, path: 12, minor: 13 };

/** Lines of the grid in a tile and just outside it. */
export function listLines(frame: TileFrame, every = 1): { columns: number[]; rows: number[] } {
  const places = [0, extent / 2, extent].flatMap((x) =>
    [0, extent / 2, extent].map((y) => locate(frame.positionOf(x, y))),
  );
  // Lines bend between these points, more so in large tiles.
  const swing = frame.zoom < firstZooms.street ? 12 : 2;
  // Both ends are rounded down to multiples of `every`, so neighbouring tiles step on the same
  // crossings. With `every` 4 and `swing` 12, values from 101.3 to 130.2 give 88 to 140.
  const span = (axis: 0 | 1) => {
    const values = places.map((place) => place[axis]);
    const first = Math.floor((Math.min(...values) - swing) / every);
    const last = Math.floor((Math.max(...values) + swing) / every);
    return Array.from({ length: last - first + 1 }, (_, index) => (first + index) * every);
  };
  return { columns: span(0), rows: span(1) };
}

export function drawStreets(frame: TileFrame): Feature[] {
  if (frame.zoom < firstZooms.main) return [];
  const { lines, steps } = chooseLines(frame.zoom);
  const { columns, rows } = listLines(frame, steps);
  // `lines` must be a multiple of `steps`, or wanted lines would be missing from the list: at zoom
  // 9, every 32nd line is picked from every 4th.
  return [
    ...rows
      .filter((row) => row % lines === 0)
      .flatMap((row) => drawLine(frame, columns, (column) => findStreet(column, row, 'east'))),
    ...columns
      .filter((column) => column % lines === 0)
      .flatMap((column) => drawLine(frame, rows, (row) => findStreet(column, row, 'north'))),
  ];
}

/** Draws fewer lines, in longer steps, at low zooms. */
function chooseLines(zoom: number): { lines: number; steps: number } {
  if (zoom < 10) return { lines: 2 * mainLines, steps: 4 };
  if (zoom < firstZooms.street) return { lines: mainLines, steps: 4 };
  return { lines: zoom < firstZooms.minor ? streetLines : 1, steps: 1 };
}

/** Joins steps that follow each other and belong to the same street. */
function drawLine(
  frame: TileFrame,
  steps: readonly number[],
  find: (step: number) => Street | undefined,
): Feature[] {
  const lines: { street: Street; points: Point[] }[] = [];
  let isOpen = false;
  for (const step of steps) {
    const street = find(step);
    const points = street?.points.map((at) => frame.pointOf(at));
    // Any piece that is absent, not shown at this zoom or outside the tile ends the current line,
    // so that no stroke is drawn across the gap.
    if (!street || !points || frame.zoom < firstZooms[street.kind] || !reachesTile(points)) {
      isOpen = false;
      continue;
    }
    const last = isOpen ? lines.at(-1) : undefined;
    // Names are shown only at zooms that show all streets.
    const isSame = frame.zoom < firstZooms.street || last?.street.name === street.name;
    if (last?.street.kind === street.kind && isSame) {
      // The first point is dropped because the line already ends there. With steps of 4, the
      // crossings between are skipped and a straight stroke joins the pieces.
      last.points.push(...points.slice(1));
    } else {
      lines.push({ street, points });
    }
    isOpen = true;
  }
  return lines.map(
    ({ street: { kind, name }, points }): Feature => ({
      type: 2,
      geometry: [thinOut(points)],
      tags: { kind, name },
    }),
  );
}

/** Removes points that are close together. */
function thinOut(points: readonly Point[]): Point[] {
  const least = 40;
  const rest: Point[] = [];
  for (const [index, [x, y]] of points.entries()) {
    // Minus infinity makes the first point count as far away, so it is kept. The last is kept at
    // any distance, so that the line doesn't get shorter.
    const [lastX, lastY] = rest.at(-1) ?? [Number.NEGATIVE_INFINITY, 0];
    const isEnd = index === points.length - 1;
    if (isEnd || Math.abs(x - lastX) + Math.abs(y - lastY) >= least) rest.push([x, y]);
  }
  return rest;
}
