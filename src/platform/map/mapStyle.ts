/*
 * Builds the MapLibre style of the base map: one vector source, and layers that draw it from the
 * ground colour up to the names. `MapEngine` calls `createMapStyle` once with its container, and
 * the colours are fixed at that moment. The source's tile addresses start with `landProtocol`,
 * which sends each request to the handler in `mapEngine.ts`. Zooms here are the library's, one
 * less than the app's: a `minzoom` of 12 begins at zoom 13 of a `CameraPosition`.
 */
import type { ExpressionSpecification, StyleSpecification } from 'maplibre-gl';

/** Tiles with this protocol are read from the phone, or loaded from the map's host. */
export const landProtocol = 'land';

/**
 * Tried from left to right. The style has no `glyphs` address, so names are drawn with fonts of
 * the device, and the generic family at the end catches devices without the others.
 */
const fonts = ['PingFang SC', 'Noto Sans SC', 'Noto Sans CJK SC', 'sans-serif'];

/** The rank is 0 for cities, 1 for towns, and higher for all other places. */
const townRank = 1;

/** Returns the value for the kind of a road: main road, street or smaller. */
const byKind = (main: number, street: number, minor: number): ExpressionSpecification => [
  'match',
  ['get', 'kind'],
  'main',
  main,
  'street',
  street,
  minor,
];

/** Reads the colours from the style sheets, since the map can't use CSS variables. */
export function createMapStyle(container: HTMLElement): StyleSpecification {
  // The container must be in the document already: for a detached element, computed styles are
  // empty, and so would be the colours.
  const styles = getComputedStyle(container);
  // A custom property may keep the whitespace around its value, hence `trim`. An undefined
  // variable yields an empty string, not an error.
  const color = (name: string) => styles.getPropertyValue(`--color-map-${name}`).trim();
  // Shared by the layers with names. `place` and `town` spread it first and then set their own
  // `text-color`; the other way round, this one would win.
  const label = {
    'text-color': color('label'),
    'text-halo-color': color('road'),
    'text-halo-width': 1.4,
  };
  // Layers are painted in this order, so `road-edge` must stay before `road`: at zoom 18, a main
  // road of 30 pixels on an edge of 34 leaves 2 pixels visible on each side. Widths grow
  // exponentially between the stops: that main road goes from 3 at zoom 12 to about 9.2 at 15, not
  // 16.5. Above zoom 14, the tiles of 14 are enlarged. `MapEngine` compares the source id `land`
  // to notice the first tile, so both must change together.
  return {
    version: 8,
    sources: {
      land: { type: 'vector', tiles: [`${landProtocol}://{z}/{x}/{y}`], maxzoom: 14 },
    },
    layers: [
      { id: 'land', type: 'background', paint: { 'background-color': color('land') } },
      {
        id: 'green',
        type: 'fill',
        source: 'land',
        'source-layer': 'green',
        paint: {
          'fill-color': ['match', ['get', 'kind'], 'park', color('park'), color('wood')],
        },
      },
      {
        id: 'water',
        type: 'fill',
        source: 'land',
        'source-layer': 'water',
        paint: { 'fill-color': color('water') },
      },
      {
        id: 'boundary',
        type: 'line',
        source: 'land',
        'source-layer': 'boundary',
        maxzoom: 12,
        paint: { 'line-color': color('boundary'), 'line-dasharray': [3, 2] },
      },
      {
        id: 'contour',
        type: 'line',
        source: 'land',
        'source-layer': 'contour',
        minzoom: 12,
        paint: { 'line-color': color('contour'), 'line-width': 0.5 },
      },
      {
        id: 'path',
        type: 'line',
        source: 'land',
        'source-layer': 'path',
        minzoom: 11,
        paint: {
          'line-color': color('path'),
          'line-width': 1.4,
          'line-dasharray': [2, 1.5],
        },
      },
      {
        id: 'road-edge',
        type: 'line',
        source: 'land',
        'source-layer': 'road',
        minzoom: 12,
        layout: { 'line-cap': 'round' },
        paint: {
          'line-color': color('road-edge'),
          'line-width': [
            'interpolate',
            ['exponential', 1.5],
            ['zoom'],
            12,
            byKind(4, 2, 0.5),
            18,
            byKind(34, 24, 14),
          ],
        },
      },
      {
        id: 'road',
        type: 'line',
        source: 'land',
        'source-layer': 'road',
        layout: { 'line-cap': 'round' },
        paint: {
          'line-color': ['match', ['get', 'kind'], 'main', color('main-road'), color('road')],
          'line-width': [
            'interpolate',
            ['exponential', 1.5],
            ['zoom'],
            8,
            0.5,
            12,
            byKind(3, 1.4, 0.3),
            18,
            byKind(30, 21, 12),
          ],
        },
      },
      {
        id: 'building',
        type: 'fill',
        source: 'land',
        'source-layer': 'building',
        minzoom: 14.5,
        paint: { 'fill-color': color('building') },
      },
      {
        id: 'road-name',
        type: 'symbol',
        source: 'land',
        'source-layer': 'road',
        minzoom: 13.5,
        layout: {
          'symbol-placement': 'line',
          'symbol-spacing': 350,
          'text-field': ['get', 'name'],
          'text-size': 11,
          'text-font': fonts,
          'text-padding': 6,
        },
        paint: label,
      },
      {
        id: 'place',
        type: 'symbol',
        source: 'land',
        'source-layer': 'place',
        filter: ['>', ['get', 'rank'], townRank],
        layout: {
          'text-field': ['get', 'name'],
          'text-size': 12,
          'text-font': fonts,
          'text-padding': 8,
          // The name stands below the place, since a marker may cover it.
          'text-anchor': ['match', ['get', 'kind'], 'lake', 'center', 'top'],
          'symbol-sort-key': ['get', 'rank'],
        },
        paint: {
          ...label,
          'text-color': ['match', ['get', 'kind'], 'lake', color('water-label'), color('label')],
        },
      },
      {
        id: 'town',
        type: 'symbol',
        source: 'land',
        'source-layer': 'place',
        // At a higher zoom, the name of a town would stand between streets without a meaning.
        maxzoom: 14,
        filter: ['<=', ['get', 'rank'], townRank],
        layout: {
          'text-field': ['get', 'name'],
          'text-size': ['match', ['get', 'rank'], 0, 16, 13],
          'text-font': fonts,
          'text-padding': 4,
          'symbol-sort-key': ['get', 'rank'],
        },
        paint: { ...label, 'text-color': color('town-label') },
      },
    ],
  };
}
