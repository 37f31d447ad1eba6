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
import { moveElement } from '../moveElement';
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
  /** The name of a CSS variable. */
  color: `--color-${string}`;
  width: number;
  /** Draws arrows in the direction of the line. */
  hasArrows?: boolean;
}

/** A part of a line. A change redraws only the pieces that it touches. */
export interface LinePiece {
  id: number;
  points: readonly Coordinates[];
}

interface DrawnLine {
  layer: string;
  number: number;
  /** The ids of its features in the source of the layer. */
  pieces: Set<string>;
}

/** Receives the events of the map. */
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
  /** Called when the first tile is loaded. */
  onLand(): void;
  /** Called when all requests for tiles have ended. `hasLand` is false if none of them succeeded. */
  onRest(hasLand: boolean): void;
}

setWorkerUrl(workerUrl);
addProtocol(landProtocol, async ({ url }, { signal }) => {
  const [zoom = 0, column = 0, row = 0] = (url.match(/\d+/g) ?? []).map(Number);
  const kept = await readKeptTile(zoom, column, row);
  if (kept) return { data: kept };
  return { data: await fetchFile(`${getMapUrl()}tiles/${zoom}/${column}/${row}.mvt`, signal) };
});

/** Slow networks need long for a tile. Without a timeout, a lost answer would keep the map loading for ever. */
const maxWaitMs = 30_000;

async function fetchFile(address: string, signal?: AbortSignal): Promise<ArrayBuffer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('no file in time')), maxWaitMs);
  });
  const load = async () => {
    const answer = await fetch(address, { signal });
    if (!answer.ok) throw new Error(`no file: ${answer.status}`);
    return answer.arrayBuffer();
  };
  try {
    return await Promise.race([load(), isLate]);
  } finally {
    clearTimeout(timer);
  }
}

/** At zoom 0, the library's world is 512 pixels wide, the app's 256. */
const zoomStep = 1;
const linePrefix = 'lines ';
/** The highest zoom of `showAll`: points close together are shown with the streets around them. */
const nearestView = 18;

let hasWorker = false;

/** Call it first. Without the file of its worker, the library would wait for ever, and so would all later maps. */
export async function fetchMapWorker(): Promise<void> {
  if (!hasWorker) await fetchFile(workerUrl);
  hasWorker = true;
}

/** Rejects if the phone can't draw maps. Resolves when lines can be added. */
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
  /** The move that is under way. */
  private move: { camera: CameraPosition; durationMs: number } | undefined;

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
    this.map.on('moveend', () => {
      this.move = undefined;
      events.restCamera();
    });
    // The library would bring the target to the former centre, which a panel may cover now.
    this.map.on('resize', () => {
      if (this.move) this.moveCamera(this.move.camera, this.move.durationMs);
    });
    this.map.on('click', ({ lngLat, originalEvent }) => {
      // Markers handle their own taps.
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
      // Without a repaint, the map never becomes idle if the last tile fails.
      this.map.triggerRepaint();
    });
    this.map.on('idle', () => onRest(hasLand));
  }

  get isMoving(): boolean {
    return this.map.isMoving();
  }

  /**
   * Moves the element into the map, so that drags and pinches on it move the map. Markers inside get only their own
   * events.
   */
  takeIn(element: HTMLElement): void {
    moveElement(element, this.map.getCanvasContainer());
  }

  moveCamera(camera: CameraPosition, durationMs: number): void {
    this.map.easeTo({ ...toMapCamera(camera), duration: durationMs });
    this.move = this.isMoving ? { camera, durationMs } : undefined;
  }

  showAll(points: readonly Coordinates[], padding: Padding, durationMs: number): void {
    const bounds = new LngLatBounds();
    for (const point of points) bounds.extend(toMapPosition(point));
    const maxZoom = nearestView - zoomStep;
    // A panel may have just changed the size of the map, and the library notices that later.
    this.map.resize();
    this.map.fitBounds(bounds, { padding, duration: durationMs, maxZoom, pitch: 0, bearing: 0 });
  }

  scrollBy(x: number, y: number): void {
    this.map.panBy([x, y]);
  }

  project(point: Coordinates): ScreenPoint {
    return this.map.project(toMapPosition(point));
  }

  /** Lines with the same look share a layer, since each layer costs time in every frame. */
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
    // The canvas is cleared after each frame: draw again and read it at once.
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

  /** Wide lines lie below narrower ones, so that a recorded track stays visible on its route. */
  private findNarrowerLayer(width: number): string | undefined {
    return this.map.getLayersOrder().find((id) => {
      const other = id.startsWith(linePrefix) && this.map.getPaintProperty(id, 'line-width');
      return typeof other === 'number' && other < width;
    });
  }

  /** Returns the name of the texture, which is created at its first use. */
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
