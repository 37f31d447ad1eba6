/*
 * Serves water areas and city borders as vector tile features, cut on demand. The first call
 * builds one geojson-vt index per layer from the rings of the shapes; both are kept in the module,
 * so later calls only look up a tile.
 */
import GeoJsonTiles from 'geojson-vt';
import type { Position, Ring } from './ground.ts';
import { cityLands } from './settlements.ts';
import { extent, type Feature, maxZoom } from './tileFrame.ts';
import { listWater } from './water.ts';

let outlines: Record<'water' | 'boundary', GeoJsonTiles> | undefined;

/** Cuts large shapes, such as lakes, into tiles. */
export function cutOutlines(zoom: number, column: number, row: number): Record<string, Feature[]> {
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
  // A tile without shapes still gets both layers, each with an empty list.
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
  // The first point is repeated at the end, so that a border drawn as a line gets its last side
  // too.
  const features = shapes.map(({ rings, tags }) => ({
    type: 'Feature' as const,
    properties: tags,
    geometry: {
      type,
      coordinates: rings.map((ring) => [...ring, ring[0]].map((at) => [...(at as Position)])),
    },
  }));
  return new GeoJsonTiles({ type: 'FeatureCollection', features }, { maxZoom, extent, buffer: 64 });
}
