/*
 * Turns a zoom, column and row into an encoded vector tile. `drawTile` looks in a cache first,
 * then tests whether the tile touches a city's land, and only then gathers the layers from
 * outlines, relief, streets, blocks and known places. The zoom decides which of these are drawn.
 * Areas and names are converted to the tile's units here, before `encode` packs the layers.
 */
import vectorTiles from 'vt-pbf';
import { drawBlock } from './blocks.ts';
import type { Position, Ring } from './ground.ts';
import { cutOutlines } from './outlines.ts';
import { drawRelief } from './relief.ts';
import { cityLands, knownPlaces, namedTowns } from './settlements.ts';
import { drawStreets, listLines } from './streetLayer.ts';
import { extent, type Feature, type Point, reachesTile, TileFrame } from './tileFrame.ts';
import { lakes } from './water.ts';

/** Min zoom of each layer. */
const from = { woods: 7, towns: 7, places: 12, blocks: 13, buildings: 14 };

type Layers = Record<string, Feature[]>;

/** A cache of all tiles, about 10 MB. */
const kept = new Map<string, Uint8Array>();
const empty = new Uint8Array();

/** Draws a vector tile. Empty outside the land. */
export function drawTile(zoom: number, column: number, row: number): Uint8Array {
  const key = `${zoom}/${column}/${row}`;
  const known = kept.get(key);
  // An empty array is truthy, too, so tiles without land are also answered from the cache.
  if (known) return known;
  const frame = new TileFrame(zoom, column, row);
  const hasLand = cityLands.some(({ area }) => area.meets(frame));
  const tile = hasLand ? encode(drawLayers(frame, cutOutlines(zoom, column, row))) : empty;
  kept.set(key, tile);
  return tile;
}

function encode(layers: Layers): Uint8Array {
  // Layers without features are left out of the tile.
  const filled = Object.entries(layers).filter(([, features]) => features.length > 0);
  const tile = Object.fromEntries(filled.map(([name, features]) => [name, { features }]));
  // The extent has to be the one that `pointOf` scales to, or the map would misplace every point.
  return vectorTiles.fromGeojsonVt(tile as never, { version: 2, extent } as never);
}

function drawLayers(frame: TileFrame, outlines: Layers): Layers {
  // Below zoom 7 this is undefined, and below 13 `blocks` has no layers. The fallbacks further
  // down turn both into empty lists.
  const relief = frame.zoom < from.woods ? undefined : drawRelief(frame);
  const streets = drawStreets(frame);
  const blocks = frame.zoom < from.blocks ? {} : drawBlocks(frame);
  // The outlines are spread first, so a layer below would replace one of theirs that has the same
  // name.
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

function drawBlocks(frame: TileFrame): Layers {
  const { columns, rows } = listLines(frame);
  const layers = { green: [], building: [], place: [] } satisfies Layers as Layers &
    Record<'green' | 'building' | 'place', Feature[]>;
  const addArea = (features: Feature[], ring: Ring, tags: Feature['tags']) => {
    const points = ring.map((at) => frame.pointOf(at));
    // The first point is repeated to close the ring. An empty ring never gets that far: its bounds
    // stay infinite and fail the test.
    if (reachesTile(points))
      features.push({ type: 3, geometry: [[...points, points[0] as Point]], tags });
  };
  for (const row of rows) {
    for (const column of columns) {
      const block = drawBlock(column, row, frame.zoom >= from.buildings);
      if (!block) continue;
      if (block.park) addArea(layers.green, block.park, { kind: 'park' });
      for (const { outline, height } of block.buildings) {
        addArea(layers.building, outline, { height });
      }
      if (!block.place) continue;
      const { name, kind, at } = block.place;
      // Lower ranks are cities (0), other towns (1), lakes and meeting places (2).
      const rank = kind === 'park' || kind === 'station' ? 3 : 4;
      // Shops and schools would hide the streets at lower zooms.
      if (rank === 4 && frame.zoom < from.buildings) continue;
      layers.place.push(...drawPlace(frame, at, { name, kind, rank }));
    }
  }
  return layers;
}

function drawKnownPlaces(frame: TileFrame): Feature[] {
  const towns =
    frame.zoom < from.towns ? namedTowns.filter(({ kind }) => kind === 'city') : namedTowns;
  // The limit for lakes shrinks with the tile. At zoom 11 a tile is about 0.176 degrees wide, so a
  // reach above 0.011 is enough; a lake with 0.0155 is named there, but not at zoom 10, where the
  // limit is 0.022.
  return [
    ...towns.flatMap(({ name, kind, at }) =>
      drawPlace(frame, at, { name, kind, rank: kind === 'city' ? 0 : 1 }),
    ),
    // Lakes are named when they are wide enough for the text.
    ...lakes
      .filter(({ reach }) => reach[0] > (frame.east - frame.west) / 16)
      .flatMap(({ name, at }) => drawPlace(frame, at, { name, kind: 'lake', rank: 2 })),
    ...(frame.zoom < from.places ? [] : knownPlaces).flatMap(({ name, longitude, latitude }) =>
      drawPlace(frame, [longitude, latitude], { name, kind: 'meeting', rank: 2 }),
    ),
  ];
}

/** Only one tile has the name, so that it isn't shown twice. */
function drawPlace(frame: TileFrame, at: Position, tags: Feature['tags']): Feature[] {
  const [x, y] = frame.pointOf(at);
  // A point at exactly 4096 is left to the next tile, where it is at 0.
  if (x < 0 || y < 0 || x >= extent || y >= extent) return [];
  return [{ type: 1, geometry: [[x, y]], tags }];
}
