import { EventBroadcaster } from '#/platform/location/eventBroadcaster';
import type { Coordinates, GeoPoint } from '#/platform/location/geoPoint';
import { findNearestOnLine } from '../location/distance';
import { type CameraPosition, initialCamera } from './camera';
import { MapLine } from './MapLine';
import type { LineLook, MapEngine, MapEvents, Padding, ScreenPoint } from './mapEngine';

const cameraMoveMs = 250;
/** Pixels; half the height of what can be pressed. */
const fingerRadius = 22;

/**
 * A map as its page knows it. It outlives the drawn map, of which a phone can hold few at once: what is
 * set here while none is there appears on the next one.
 */
export class MapViewController implements MapEvents {
  /** Where the person has tapped the map itself. */
  readonly taps = new EventBroadcaster<GeoPoint>();
  readonly cameraMoves = new EventBroadcaster<CameraPosition>();
  readonly cameraRests = new EventBroadcaster<CameraPosition>();
  /** The whole part of the zoom, when it has become another. */
  readonly zoomLevels = new EventBroadcaster<number>();
  /** Whether a map is drawn: only then do positions have a place on the screen. */
  readonly drawings = new EventBroadcaster<boolean>();
  /** All is drawn that could be fetched: false without any land. */
  readonly completions = new EventBroadcaster<boolean>();
  cameraPosition: CameraPosition;

  private engine: MapEngine | undefined;
  /** Where the camera is gliding to. */
  private destination: CameraPosition | undefined;
  /** Asked for while no map was drawn. */
  private awaitedView: Parameters<MapEngine['showAll']> | undefined;
  private readonly lines = new Set<MapLine>();
  private readonly marks = new Set<Mark>();

  constructor(camera: Partial<CameraPosition> = {}) {
    this.cameraPosition = { ...initialCamera, ...camera };
  }

  /** What isn't named stays as it is. Without a time the camera is there at once. */
  moveCamera(camera: Partial<CameraPosition>, durationMs = cameraMoveMs): void {
    const next = { ...(this.destination ?? this.cameraPosition), ...camera };
    this.awaitedView = undefined;
    if (!this.engine) {
      this.followCamera(next);
      return;
    }
    this.engine.moveCamera(next, durationMs);
    this.destination = this.engine.isMoving ? next : undefined;
  }

  /** Shows all of the points, with so many pixels left free around them. */
  showAll(points: readonly Coordinates[], padding: Padding, durationMs = cameraMoveMs): void {
    if (points.length === 0) return;
    if (this.engine) this.engine.showAll(points, padding, durationMs);
    else this.awaitedView = [points, padding, 0];
  }

  scrollBy(x: number, y: number): void {
    this.engine?.scrollBy(x, y);
  }

  /** From the upper left corner of the map, in the order of the points; empty while no map is drawn. */
  toScreenPoints(points: readonly Coordinates[]): ScreenPoint[] {
    const { engine } = this;
    return engine ? points.map((point) => engine.project(point)) : [];
  }

  /** A line that can grow while it is shown. */
  addLine(look: LineLook, points: readonly Coordinates[] = [], onTap?: () => void): MapLine {
    const line = new MapLine(look, onTap, () => this.lines.delete(line));
    this.lines.add(line);
    line.attach(this.engine);
    line.append(points);
    return line;
  }

  /**
   * Keeps an element of the page where its position is on the map, also while the map moves. It must
   * stand in the map's upper left corner, hidden until a map is drawn. Returns the way to let it go.
   */
  pin(element: HTMLElement, position: Coordinates): () => void {
    const mark = { element, position };
    this.marks.add(mark);
    this.placeMarks([mark]);
    return () => this.marks.delete(mark);
  }

  /** What the map shows, without the elements on it; nothing while no map is drawn. */
  takePicture(): Promise<Blob | undefined> {
    return this.engine?.takePicture() ?? Promise.resolve(undefined);
  }

  /** For the view that draws the map. */
  attach(engine: MapEngine | undefined): void {
    this.engine = engine;
    this.destination = undefined;
    // It may have been sent elsewhere while the map was made.
    engine?.moveCamera(this.cameraPosition, 0);
    if (this.awaitedView) engine?.showAll(...this.awaitedView);
    if (engine) this.awaitedView = undefined;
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

  /** The nearest of those under the finger. */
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
    // Those on the picture of a covered map stay where they are.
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
