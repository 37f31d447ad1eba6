import type { GeoJSONSource, LayerSpecification, PaddingOptions } from 'maplibre-gl';
import {
  addProtocol,
  LngLatBounds,
  Map as MapLibre,
  setWorkerUrl,
} from 'maplibre-gl/dist/maplibre-gl-csp';
import workerUrl from 'maplibre-gl/dist/maplibre-gl-csp-worker?url';
import './map.css';
import type { Coordinates, GeoPoint } from '#/platform/location/geoPoint';
import { drawArrowTexture, textureScale } from './arrowTexture';
import type { CameraPosition } from './camera';
import { readKeptTile } from './keptCities';
import { fromMapPosition, getMapUrl, toMapPosition } from './mapHost';
import { createMapStyle, landProtocol } from './mapStyle';

export interface ScreenPoint {
  x: number;
  y: number;
}

export type Padding = PaddingOptions;

export interface LineLook {
  /** The variable of a colour. */
  color: `--color-${string}`;
  width: number;
  /** Arrows along the line tell which way it goes. */
  hasArrows?: boolean;
}

/** A part of a line that is drawn anew when it changes. */
export interface LinePiece {
  id: number;
  points: readonly Coordinates[];
}

interface DrawnLine {
  layer: string;
  number: number;
  /** What stands for it in its layer. */
  pieces: Set<string>;
}

/** Who is told what happens on the map. */
export interface MapEvents {
  followCamera(camera: CameraPosition): void;
  restCamera(): void;
  tap(point: GeoPoint): void;
}

export interface MapOptions {
  container: HTMLElement;
  camera: CameraPosition;
  minZoom?: number;
  maxZoom?: number;
  events: MapEvents;
  /** The first of the land is here. */
  onLand(): void;
  /** All is drawn that could be fetched: false without any land. */
  onRest(hasLand: boolean): void;
}

setWorkerUrl(workerUrl);
addProtocol(landProtocol, async ({ url }, { signal }) => {
  const [zoom = 0, column = 0, row = 0] = (url.match(/\d+/g) ?? []).map(Number);
  const kept = await readKeptTile(zoom, column, row);
  if (kept) return { data: kept };
  return { data: await fetchTile(`${getMapUrl()}tiles/${zoom}/${column}/${row}.mvt`, signal) };
});

/** A slow network needs long for a tile, but one that never comes would keep the map waiting. */
const maxTileMs = 30_000;

async function fetchTile(address: string, signal: AbortSignal): Promise<ArrayBuffer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('no tile in time')), maxTileMs);
  });
  const load = async () => {
    const answer = await fetch(address, { signal });
    if (!answer.ok) throw new Error(`no tile: ${answer.status}`);
    return answer.arrayBuffer();
  };
  try {
    return await Promise.race([load(), isLate]);
  } finally {
    clearTimeout(timer);
  }
}

/** The tiles are twice as wide as those that the app's zooms are counted for. */
const zoomStep = 1;
const linePrefix = 'lines ';
/** Points that lie close together are shown with the streets around them. */
const nearestView = 18;

/** Throws where the phone can't draw one. Resolves when lines can be drawn on it. */
export async function createMapEngine(options: MapOptions): Promise<MapEngine> {
  const engine = new MapEngine(options);
  await engine.whenReady;
  return engine;
}

export class MapEngine {
  readonly whenReady: Promise<unknown>;
  private readonly map: MapLibre;
  private readonly lines = new Map<object, DrawnLine>();
  private lastLine = 0;

  constructor({
    container,
    camera,
    minZoom = 5,
    maxZoom = 20,
    events,
    onLand,
    onRest,
  }: MapOptions) {
    this.map = new MapLibre({
      container,
      style: createMapStyle(container),
      ...toMapCamera(camera),
      minZoom: minZoom - zoomStep,
      maxZoom: maxZoom - zoomStep,
      attributionControl: false,
      locale: { 'Map.Title': '地图' },
      fadeDuration: 0,
      pixelRatio: Math.min(devicePixelRatio, 2),
    });
    this.whenReady = new Promise((resolve) => this.map.once('style.load', resolve));
    this.map.on('move', () => events.followCamera(this.readCamera()));
    this.map.on('moveend', () => events.restCamera());
    this.map.on('click', ({ lngLat, originalEvent }) => {
      // What stands on the map answers its own taps.
      if (originalEvent.target === this.map.getCanvas()) events.tap(fromMapPosition(lngLat));
    });
    let hasLand = false;
    this.map.on('sourcedata', ({ sourceId, tile }) => {
      if (hasLand || sourceId !== 'land' || !tile?.hasData()) return;
      hasLand = true;
      onLand();
    });
    this.map.on('error', ({ error }) => {
      console.debug('map:', error);
      // A tile that fails last would leave the map waiting for it.
      this.map.triggerRepaint();
    });
    this.map.on('idle', () => onRest(hasLand));
  }

  get isMoving(): boolean {
    return this.map.isMoving();
  }

  /** A drag or a pinch that begins on the element moves the map too: it hears only what happens within itself. */
  takeIn(element: HTMLElement): void {
    this.map.getCanvasContainer().append(element);
  }

  moveCamera(camera: CameraPosition, durationMs: number): void {
    this.map.easeTo({ ...toMapCamera(camera), duration: durationMs });
  }

  showAll(points: readonly Coordinates[], padding: Padding, durationMs: number): void {
    const bounds = new LngLatBounds();
    for (const point of points) bounds.extend(toMapPosition(point));
    const maxZoom = nearestView - zoomStep;
    // A panel may have made room in this very moment, of which the library hears later.
    this.map.resize();
    this.map.fitBounds(bounds, { padding, duration: durationMs, maxZoom, pitch: 0, bearing: 0 });
  }

  scrollBy(x: number, y: number): void {
    this.map.panBy([x, y]);
  }

  project(point: Coordinates): ScreenPoint {
    return this.map.project(toMapPosition(point));
  }

  /** Lines that look the same share a layer: each layer costs time in every frame. */
  addLine(line: object, look: LineLook): void {
    const layer = `${linePrefix}${Object.values(look).join(' ')}`;
    this.lastLine += 1;
    this.lines.set(line, { layer, number: this.lastLine, pieces: new Set() });
    if (!this.map.getLayer(layer)) this.addLineLayer(layer, look);
  }

  drawPieces(line: object, pieces: readonly LinePiece[]): void {
    const drawn = this.lines.get(line);
    if (!drawn) return;
    const features = pieces.map(({ id, points }) => toFeature(`${drawn.number}/${id}`, points));
    for (const { id } of features) drawn.pieces.add(id);
    this.map.getSource<GeoJSONSource>(drawn.layer)?.updateData({ add: features });
  }

  removeLine(line: object): void {
    const drawn = this.lines.get(line);
    if (!drawn) return;
    this.lines.delete(line);
    const { layer, pieces } = drawn;
    if ([...this.lines.values()].some((other) => other.layer === layer)) {
      this.map.getSource<GeoJSONSource>(layer)?.updateData({ remove: [...pieces] });
      return;
    }
    this.map.removeLayer(layer);
    this.map.removeSource(layer);
  }

  takePicture(): Promise<Blob | undefined> {
    // What was drawn is gone with the frame, so it is drawn anew and read at once.
    this.map.redraw();
    return new Promise((resolve) => {
      this.map.getCanvas().toBlob((picture) => resolve(picture ?? undefined), 'image/webp', 0.8);
    });
  }

  close(): void {
    this.map.remove();
  }

  private addLineLayer(id: string, { color, width, hasArrows = false }: LineLook): void {
    const data = { type: 'FeatureCollection' as const, features: [] };
    this.map.addSource(id, { type: 'geojson', data });
    const layer: LayerSpecification = {
      id,
      source: id,
      type: 'line',
      layout: { 'line-cap': 'round', 'line-join': 'round' },
      paint: {
        'line-color': this.readColor(color),
        'line-width': width,
        ...(hasArrows && { 'line-pattern': this.provideArrows(color, width) }),
      },
    };
    this.map.addLayer(layer, this.findNarrowerLayer(width));
  }

  /** A wide line would hide it: where somebody has walked lies on the route. */
  private findNarrowerLayer(width: number): string | undefined {
    return this.map.getLayersOrder().find((id) => {
      const other = id.startsWith(linePrefix) && this.map.getPaintProperty(id, 'line-width');
      return typeof other === 'number' && other < width;
    });
  }

  /** The name of the texture. */
  private provideArrows(color: LineLook['color'], width: number): string {
    const name = `arrows ${color} ${width}`;
    if (!this.map.hasImage(name)) {
      this.map.addImage(name, drawArrowTexture(this.readColor(color), width), {
        pixelRatio: textureScale,
      });
    }
    return name;
  }

  private readColor(name: string): string {
    return getComputedStyle(this.map.getContainer()).getPropertyValue(name).trim();
  }

  private readCamera(): CameraPosition {
    return {
      target: fromMapPosition(this.map.getCenter()),
      bearing: this.map.getBearing(),
      tilt: this.map.getPitch(),
      zoom: this.map.getZoom() + zoomStep,
    };
  }
}

const toMapCamera = ({ target, bearing, tilt, zoom }: CameraPosition) => ({
  center: toMapPosition(target),
  bearing,
  pitch: tilt,
  zoom: zoom - zoomStep,
});

const toFeature = (id: string, points: readonly Coordinates[]) => ({
  type: 'Feature' as const,
  id,
  properties: {},
  geometry: { type: 'LineString' as const, coordinates: points.map(toMapPosition) },
});
