import type { Coordinates } from '#/platform/location/geoPoint';
import type { LineLook, MapEngine } from './mapEngine';

/** A line is drawn in pieces, so that a long one grows without being sent anew as a whole. */
const pieceLength = 500;

export class MapLine {
  readonly points: Coordinates[] = [];
  private engine: MapEngine | undefined;

  constructor(
    private readonly look: LineLook,
    /** What a tap on the line does; without it the tap is one on the map. */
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

  /** Draws the line on another map, or on none. */
  attach(engine: MapEngine | undefined): void {
    this.engine = engine;
    engine?.addLine(this, this.look);
    this.draw(0);
  }

  private draw(from: number): void {
    if (!this.engine || this.points.length < 2) return;
    const pieces = [];
    // Neighbours share a point.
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
