import type { Coordinates } from '#/platform/location/geoPoint';
import type { LineLook, MapEngine } from './mapEngine';

/** Points in each piece. A growing line sends only its last piece to the map again. */
const pieceLength = 500;

export class MapLine {
  readonly points: Coordinates[] = [];
  private engine: MapEngine | undefined;

  constructor(
    private readonly look: LineLook,
    /** Without a listener, a tap on the line counts as a tap on the map. */
    readonly onTap: (() => void) | undefined,
    private readonly forget: () => void,
  ) {}

  get length(): number {
    return this.points.length;
  }

  append(points: readonly Coordinates[]): void {
    const firstChanged = Math.max(0, this.points.length - 1);
    for (const point of points) this.points.push(point);
    this.draw(firstChanged);
  }

  remove(): void {
    this.engine?.removeLine(this);
    this.engine = undefined;
    this.forget();
  }

  /** Draws the line on a new map. Undefined while no map is drawn. */
  attach(engine: MapEngine | undefined): void {
    this.engine = engine;
    engine?.addLine(this, this.look);
    this.draw(0);
  }

  private draw(from: number): void {
    if (!this.engine || this.points.length < 2) return;
    const pieces = [];
    // The last point of a piece is the first one of the next.
    for (
      let piece = Math.floor(from / pieceLength);
      piece * pieceLength + 1 < this.points.length;
      piece += 1
    ) {
      const start = piece * pieceLength;
      pieces.push({ id: piece, points: this.points.slice(start, start + pieceLength + 1) });
    }
    this.engine.drawPieces(this, pieces);
  }
}
