import type { Coordinates } from '#/platform/location/geoPoint';
import type { MapLine } from '#/platform/map/MapLine';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { LineLook, ScreenPoint } from '#/platform/map/mapEngine';
import { ValueNotifier } from '#/services/notifier';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { cutWay, toPlane } from '../track/cutWay';

const look: LineLook = { color: '--color-track', width: 8 };
const replayMs = 4000;
const mapTimeoutMs = 2000;

/** Draws the track of a finished workout step by step. Always takes the same time, however long the track is. */
export class TrackReplay extends BaseViewModel {
  /** The part of the track that is drawn, from 0 to 1. Always 1 without a track. */
  readonly share: ValueNotifier<number>;
  private readonly way: ScreenPoint[][];
  private readonly lines: MapLine[] = [];
  /** The number of final points in the last line. */
  private passed = 0;

  constructor(
    private readonly map: Pick<MapViewController, 'addLine' | 'completions'>,
    way: readonly Coordinates[][],
  ) {
    super();
    this.way = way.map((stretch) => stretch.map(toPlane));
    this.share = new ValueNotifier(way.length > 0 ? 0 : 1);
  }

  override onStart(): void {
    if (this.way.length > 0) void this.play();
  }

  private async play(): Promise<void> {
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
    if (!isStill) await this.map.completions.waitForNext(mapTimeoutMs);
    const startedAt = performance.now();
    const drawNext = () => {
      if (this.isDisposed) return;
      const share = isStill ? 1 : Math.min(1, (performance.now() - startedAt) / replayMs);
      this.drawUntil(share);
      this.share.setValue(share);
      if (share < 1) requestAnimationFrame(drawNext);
    };
    drawNext();
  }

  private drawUntil(share: number): void {
    const walked = cutWay(this.way, share);
    for (const [index, stretch] of walked.entries()) {
      if (index < this.lines.length - 1) continue;
      if (index === this.lines.length) {
        this.lines.push(this.map.addLine(look));
        this.passed = 0;
      }
      this.lines[index]?.append(stretch.slice(this.passed).map(toPlace));
      // The last point is the current end of the track, mostly between two recorded points. The next step replaces it.
      this.passed = stretch.length - 1;
    }
  }
}

const toPlace = ({ x, y }: ScreenPoint): Coordinates => ({ longitude: x, latitude: y });
