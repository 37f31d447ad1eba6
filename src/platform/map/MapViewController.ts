import { EventBroadcaster } from '#/platform/location/eventBroadcaster';
import type { Coordinates, GeoPoint } from '#/platform/location/geoPoint';
import { findNearestOnLine } from '../location/distance';
import { type CameraPosition, initialCamera } from './camera';
import { MapLine } from './MapLine';
import type { LineLook, MapEngine, MapEvents, Padding, ScreenPoint } from './mapEngine';

const cameraMoveMs = 250;
/** In pixels: half the minimum height of a button. */
const fingerRadius = 22;

/**
 * The page's interface to a map. A phone can hold only a few maps, so the drawn map may be released and created again.
 * The controller remains and applies its state to the next one.
 */
export class MapViewController implements MapEvents {
  /** Taps on the map, but not on its lines and markers. */
  readonly taps = new EventBroadcaster<GeoPoint>();
  readonly cameraMoves = new EventBroadcaster<CameraPosition>();
  readonly cameraRests = new EventBroadcaster<CameraPosition>();
  /** Emits the whole part of the zoom when it changes. */
  readonly zoomLevels = new EventBroadcaster<number>();
  /** Emits true when a map is drawn and false when it is released. Without a map, positions have no screen points. */
  readonly drawings = new EventBroadcaster<boolean>();
  /** Emitted when all requests for tiles have ended. False if none of them succeeded. */
  readonly completions = new EventBroadcaster<boolean>();
  cameraPosition: CameraPosition;

  private engine: MapEngine | undefined;
  /** The target of the running camera move. */
  private destination: CameraPosition | undefined;
  /** The arguments of a `showAll` that was called while no map was drawn. */
  private pendingView: Parameters<MapEngine['showAll']> | undefined;
  private readonly lines = new Set<MapLine>();
  private readonly marks = new Set<Mark>();

  constructor(camera: Partial<CameraPosition> = {}) {
    this.cameraPosition = { ...initialCamera, ...camera };
  }

  /** Keeps the values that aren't given. With a duration of 0, the camera jumps. */
  moveCamera(camera: Partial<CameraPosition>, durationMs = cameraMoveMs): void {
    const next = { ...(this.destination ?? this.cameraPosition), ...camera };
    this.pendingView = undefined;
    if (!this.engine) {
      this.followCamera(next);
      return;
    }
    this.engine.moveCamera(next, durationMs);
    this.destination = this.engine.isMoving ? next : undefined;
  }

  /** Moves the camera so that all points are visible. `padding` is the free space around them in pixels. */
  showAll(points: readonly Coordinates[], padding: Padding, durationMs = cameraMoveMs): void {
    if (points.length === 0) return;
    if (this.engine) this.engine.showAll(points, padding, durationMs);
    else this.pendingView = [points, padding, 0];
  }

  scrollBy(x: number, y: number): void {
    this.engine?.scrollBy(x, y);
  }

  /** Pixels from the upper left corner of the map, in the order of the points. Empty while no map is drawn. */
  toScreenPoints(points: readonly Coordinates[]): ScreenPoint[] {
    const { engine } = this;
    return engine ? points.map((point) => engine.project(point)) : [];
  }

  /** Adds a line. Append points to it at any time. */
  addLine(look: LineLook, points: readonly Coordinates[] = [], onTap?: () => void): MapLine {
    const line = new MapLine(look, onTap, () => this.lines.delete(line));
    this.lines.add(line);
    line.attach(this.engine);
    line.append(points);
    return line;
  }

  /**
   * Moves an element along with its position on the map. Place it in the map's upper left corner, hidden: it is shown
   * when a map is drawn. Returns a function that releases it.
   */
  pin(element: HTMLElement, position: Coordinates): () => void {
    const mark = { element, position };
    this.marks.add(mark);
    this.placeMarks([mark]);
    return () => this.marks.delete(mark);
  }

  /** A picture of the map without the elements on it. Undefined while no map is drawn. */
  takePicture(): Promise<Blob | undefined> {
    return this.engine?.takePicture() ?? Promise.resolve(undefined);
  }

  /** Called by the view that draws the map. */
  attach(engine: MapEngine | undefined): void {
    this.engine = engine;
    this.destination = undefined;
    // The camera may have been moved while the map was created.
    engine?.moveCamera(this.cameraPosition, 0);
    if (this.pendingView) engine?.showAll(...this.pendingView);
    if (engine) this.pendingView = undefined;
    for (const line of this.lines) line.attach(engine);
    this.placeMarks(this.marks);
    this.drawings.emit(engine !== undefined);
  }

  followCamera(camera: CameraPosition): void {
    const level = Math.floor(camera.zoom);
    const hasNewLevel = level !== Math.floor(this.cameraPosition.zoom);
    this.cameraPosition = camera;
    this.placeMarks(this.marks);
    this.cameraMoves.emit(camera);
    if (hasNewLevel) this.zoomLevels.emit(level);
  }

  restCamera(): void {
    this.destination = undefined;
    this.cameraRests.emit(this.cameraPosition);
  }

  tap(point: GeoPoint): void {
    const line = this.findTappedLine(point);
    if (line) line.onTap?.();
    else this.taps.emit(point);
  }

  /** Returns the nearest line within the radius of a finger. */
  private findTappedLine(point: GeoPoint): MapLine | undefined {
    let nearestPixels = fingerRadius;
    let nearest: MapLine | undefined;
    for (const line of this.lines) {
      const place = line.onTap && findNearestOnLine(point, line.points);
      if (!place) continue;
      const [finger, spot] = this.toScreenPoints([point, place]);
      if (!finger || !spot) continue;
      const pixels = Math.hypot(finger.x - spot.x, finger.y - spot.y);
      if (pixels > nearestPixels) continue;
      nearestPixels = pixels;
      nearest = line;
    }
    return nearest;
  }

  private placeMarks(marks: Iterable<Mark>): void {
    const { engine } = this;
    // Without a map, the markers keep their places on its picture.
    if (!engine) return;
    for (const { element, position } of marks) {
      const { x, y } = engine.project(position);
      element.style.transform = `translate(${x}px, ${y}px)`;
      element.hidden = false;
    }
  }
}

interface Mark {
  element: HTMLElement;
  position: Coordinates;
}
