/*
 * Turns the points of a workout into lines on the map. Each accepted point goes into a waiting
 * list first and moves on to the growing line, at once if the map is shown and no stored track is
 * being read, else later in one go. The status steers the lines: 'readying' reads the stored
 * track, 'ongoing' starts a new section, and 'none' removes what is drawn. onStart has to run
 * first, as it connects the status and the points.
 */
import type { TrackPoint } from '#/platform/location/trackPoint';
import type { MapLine } from '#/platform/map/MapLine';
import type { MapViewController } from '#/platform/map/MapViewController';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';

const look = { color: '--color-track', width: 4 } as const;

/** Draws the track of the running workout, with a line for each section between two pauses. */
export class TrackDrawer extends BaseViewModel {
  private lines: MapLine[] = [];
  /** The line that still grows. Undefined until a new section has its first point. */
  private growing: MapLine | undefined;
  /** Points that came while the map was hidden. */
  private waiting: TrackPoint[] = [];
  private isShown = false;
  /**
   * While readWay runs, drawWaiting holds new points back, so that they can join the last stored
   * line.
   */
  private isReading = false;

  constructor(
    private readonly map: Pick<MapViewController, 'addLine'>,
    private readonly play: Pick<TogetherPlayViewModel, 'status' | 'acceptedPoints' | 'readWay'>,
  ) {
    super();
  }

  override onStart(): void {
    const { status, acceptedPoints } = this.play;
    this.track(status.subscribe(() => this.followStatus()));
    this.track(acceptedPoints.listen((point) => this.take(point)));
    this.track(() => this.clear());
    if (status.getValue() !== 'none') void this.drawWaySoFar();
  }

  setShown(isShown: boolean): void {
    this.isShown = isShown;
    this.drawWaiting();
  }

  private followStatus(): void {
    const status = this.play.status.getValue();
    if (status === 'none') this.clear();
    // This may be a continued workout, with a track.
    else if (status === 'readying') void this.drawWaySoFar();
    else if (status === 'ongoing') this.endStretch();
  }

  private take(point: TrackPoint): void {
    this.waiting.push(point);
    this.drawWaiting();
  }

  private drawWaiting(): void {
    if (!this.isShown || this.isReading || this.waiting.length === 0) return;
    this.growing ??= this.addLine();
    this.growing.append(this.waiting.splice(0));
  }

  /**
   * Draws even while the map is hidden. Points left waiting would otherwise join the line of the
   * next section.
   */
  private endStretch(): void {
    if (this.waiting.length > 0) {
      this.growing ??= this.addLine();
      this.growing.append(this.waiting.splice(0));
    }
    this.growing = undefined;
  }

  private async drawWaySoFar(): Promise<void> {
    // Taken before the wait, as the status can change meanwhile. If the workout was already
    // ongoing, its last stored section is unfinished and keeps growing. After 'readying', new
    // points start a line of their own.
    const isOnTheWay = this.play.status.getValue() === 'ongoing';
    this.isReading = true;
    try {
      const way = await this.play.readWay();
      if (this.isDisposed || this.play.status.getValue() === 'none') return;
      for (const stretch of way) this.addLine(stretch);
      if (isOnTheWay) this.growing = this.lines.at(-1);
    } catch (error) {
      console.debug('way not drawn:', error);
    } finally {
      this.isReading = false;
      this.drawWaiting();
    }
  }

  private addLine(points: readonly TrackPoint[] = []): MapLine {
    const line = this.map.addLine(look, points);
    this.lines.push(line);
    return line;
  }

  private clear(): void {
    for (const line of this.lines) line.remove();
    this.lines = [];
    this.growing = undefined;
    this.waiting = [];
  }
}
