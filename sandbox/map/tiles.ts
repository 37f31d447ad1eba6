import GeoJsonTiles from 'geojson-vt';
import vectorTiles from 'vt-pbf';
import { drawBlock } from './blocks.ts';
import type { Position, Ring } from './ground.ts';
import { drawRelief } from './relief.ts';
import { cityLands, knownPlaces, namedTowns } from './settlements.ts';
import { locate } from './streetGrid.ts';
import { findStreet, mainLines, type Street, streetLines } from './streets.ts';
import { extent, type Point, reachesTile, TileFrame } from './tileFrame.ts';
import { listWater } from './water.ts';

/** Beyond it the map shows the tiles of this zoom larger. */
export const largestZoom = 14;

/** The first zoom that shows them. */
const from = { woods: 7, town: 7, main: 8, street: 12, path: 12, minor: 13, place: 12, block: 13 };
const buildingZoom = 14;

interface Feature {
  type: 1 | 2 | 3;
  /** Points, or the lines or rings that are made of them. */
  geometry: Point[] | Point[][];
  tags: Record<string, string | number | boolean>;
}
type Layers = Record<string, Feature[]>;

const kept = new Map<string, Uint8Array>();
const empty = new Uint8Array();

/** A piece of the map as a vector tile, and no bytes at all outside of the land. */
export function drawTile(zoom: number, column: number, row: number): Uint8Array {
  const key = `${zoom}/${column}/${row}`;
  const known = kept.get(key);
  if (known) return known;
  const frame = new TileFrame(zoom, column, row);
  const hasLand = cityLands.some(({ area }) => area.meets(frame));
  const tile = hasLand ? encode(drawLayers(frame, cutOutlines(zoom, column, row))) : empty;
  kept.set(key, tile);
  return tile;
}

function encode(layers: Layers): Uint8Array {
  const filled = Object.entries(layers).filter(([, features]) => features.length > 0);
  const tile = Object.fromEntries(filled.map(([name, features]) => [name, { features }]));
  return vectorTiles.fromGeojsonVt(tile as never, { version: 2, extent } as never);
}

function drawLayers(frame: TileFrame, outlines: Layers): Layers {
  const relief = frame.zoom < from.woods ? undefined : drawRelief(frame);
  const streets = frame.zoom < from.main ? [] : drawStreets(frame);
  const blocks = frame.zoom < from.block ? {} : drawBlocks(frame);
  return {
    ...outlines,
    green: [
      ...(relief?.woods ?? []).map(
        (geometry): Feature => ({
          type: 3,
          geometry,
          tags: { kind: 'wood' },
        }),
      ),
      ...(blocks.green ?? []),
    ],
    contour: (relief?.contours ?? []).map(({ height, line }) => ({
      type: 2,
      geometry: [line],
      tags: { height, isMajor: height % 100 === 0 },
    })),
    path: streets.filter(({ tags }) => tags.kind === 'path'),
    road: streets.filter(({ tags }) => tags.kind !== 'path'),
    building: blocks.building ?? [],
    place: [...drawKnownPlaces(frame), ...(blocks.place ?? [])],
  };
}

let outlines: Record<'water' | 'boundary', GeoJsonTiles> | undefined;

/** What is drawn as a whole is cut for each tile. */
function cutOutlines(zoom: number, column: number, row: number): Layers {
  outlines ??= {
    water: indexOutlines(
      'Polygon',
      listWater().map(({ name, area }) => ({
        rings: area.rings,
        tags: { name },
      })),
    ),
    boundary: indexOutlines(
      'MultiLineString',
      cityLands.map(({ name, area }) => ({ rings: area.rings, tags: { name } })),
    ),
  };
  return Object.fromEntries(
    Object.entries(outlines).map(([name, index]) => [
      name,
      (index.getTile(zoom, column, row)?.features ?? []) as Feature[],
    ]),
  );
}

function indexOutlines(
  type: 'Polygon' | 'MultiLineString',
  shapes: { rings: readonly Ring[]; tags: Feature['tags'] }[],
): GeoJsonTiles {
  const features = shapes.map(({ rings, tags }) => ({
    type: 'Feature' as const,
    properties: tags,
    geometry: {
      type,
      coordinates: rings.map((ring) => [...ring, ring[0]].map((at) => [...(at as Position)])),
    },
  }));
  return new GeoJsonTiles(
    { type: 'FeatureCollection', features },
    { maxZoom: largestZoom, extent, buffer: 64 },
  );
}

/** The lines of the grid in and right around a tile. */
function listLines(frame: TileFrame, every = 1): { columns: number[]; rows: number[] } {
  const places = [0, extent / 2, extent].flatMap((x) =>
    [0, extent / 2, extent].map((y) => locate(frame.positionOf(x, y))),
  );
  // Between these places the lines swing out a little, and more so in a large tile.
  const swing = frame.zoom < from.street ? 12 : 2;
  const span = (axis: 0 | 1) => {
    const values = places.map((place) => place[axis]);
    const first = Math.floor((Math.min(...values) - swing) / every);
    const last = Math.floor((Math.max(...values) + swing) / every);
    return Array.from({ length: last - first + 1 }, (_, index) => (first + index) * every);
  };
  return { columns: span(0), rows: span(1) };
}

export function drawStreets(frame: TileFrame): Feature[] {
  const { lines, steps } = chooseLines(frame.zoom);
  const { columns, rows } = listLines(frame, steps);
  return [
    ...rows
      .filter((row) => row % lines === 0)
      .flatMap((row) => drawLine(frame, columns, (column) => findStreet(column, row, 'east'))),
    ...columns
      .filter((column) => column % lines === 0)
      .flatMap((column) => drawLine(frame, rows, (row) => findStreet(column, row, 'north'))),
  ];
}

/** Which lines of the grid are shown, and how many steps of them at once: from afar a few are enough. */
function chooseLines(zoom: number): { lines: number; steps: number } {
  if (zoom < 10) return { lines: 2 * mainLines, steps: 4 };
  if (zoom < from.street) return { lines: mainLines, steps: 4 };
  return { lines: zoom < from.minor ? streetLines : 1, steps: 1 };
}

/** Joins what follows each other on a line and is the same street. */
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
    if (!street || !points || frame.zoom < from[street.kind] || !reachesTile(points)) {
      isOpen = false;
      continue;
    }
    const last = isOpen ? lines.at(-1) : undefined;
    // Names are written from the zoom on that shows all streets.
    const isSame = frame.zoom < from.street || last?.street.name === street.name;
    if (last?.street.kind === street.kind && isSame) {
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

/** Seen from afar a line needs few points. */
function thinOut(points: readonly Point[]): Point[] {
  const least = 40;
  const rest: Point[] = [];
  for (const [index, [x, y]] of points.entries()) {
    const [lastX, lastY] = rest.at(-1) ?? [Number.NEGATIVE_INFINITY, 0];
    const isEnd = index === points.length - 1;
    if (isEnd || Math.abs(x - lastX) + Math.abs(y - lastY) >= least) rest.push([x, y]);
  }
  return rest;
}

function drawBlocks(frame: TileFrame): Layers {
  const { columns, rows } = listLines(frame);
  const layers = { green: [], building: [], place: [] } satisfies Layers as Layers &
    Record<'green' | 'building' | 'place', Feature[]>;
  const addArea = (features: Feature[], ring: Ring, tags: Feature['tags']) => {
    const points = ring.map((at) => frame.pointOf(at));
    if (reachesTile(points))
      features.push({ type: 3, geometry: [[...points, points[0] as Point]], tags });
  };
  for (const row of rows) {
    for (const column of columns) {
      const block = drawBlock(column, row, frame.zoom >= buildingZoom);
      if (!block) continue;
      if (block.park) addArea(layers.green, block.park, { kind: 'park' });
      for (const { outline, height } of block.buildings) {
        addArea(layers.building, outline, { height });
      }
      if (block.place) {
        const { name, kind, at } = block.place;
        layers.place.push(
          ...drawPlace(frame, at, {
            name,
            kind,
            rank: kind === 'park' || kind === 'station' ? 3 : 4,
          }),
        );
      }
    }
  }
  return layers;
}

function drawKnownPlaces(frame: TileFrame): Feature[] {
  const towns =
    frame.zoom < from.town ? namedTowns.filter(({ kind }) => kind === 'city') : namedTowns;
  return [
    ...towns.flatMap(({ name, kind, at }) =>
      drawPlace(frame, at, { name, kind, rank: kind === 'city' ? 0 : 1 }),
    ),
    ...(frame.zoom < from.place ? [] : knownPlaces).flatMap(({ name, longitude, latitude }) =>
      drawPlace(frame, [longitude, latitude], { name, kind: 'meeting', rank: 2 }),
    ),
  ];
}

/** A name belongs to one tile only, or it would be written twice. */
function drawPlace(frame: TileFrame, at: Position, tags: Feature['tags']): Feature[] {
  const [x, y] = frame.pointOf(at);
  if (x < 0 || y < 0 || x >= extent || y >= extent) return [];
  return [{ type: 1, geometry: [[x, y]], tags }];
}
