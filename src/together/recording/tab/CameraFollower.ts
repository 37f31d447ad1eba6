import { GeoPoint } from '#/platform/location/geoPoint';
import { isEmptyTrackPoint } from '#/platform/location/trackPoint';
import type { CameraPosition } from '#/platform/map/camera';
import type { MapViewController } from '#/platform/map/MapViewController';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';

/** Close enough to see the next bends of a path. */
const workoutZoom = 19;
const approachMs = 500;
const farewellMs = 400;
const followMs = 250;
/** A slow phone may report the end of a move this much later. */
const maxDelayMs = 2000;
const lookAroundMs = 10_000;

/**
 * Keeps the user in the centre of the map during a workout. Pauses when they move the map, and resumes ten seconds
 * after the last move.
 */
export class CameraFollower extends BaseViewModel {
  private isShown = false;
  /** Until this time, or until the map rests, moves are counted as own moves. */
  private ownMoveEnd = 0;
  private lookingAround: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly map: MapViewController,
    private readonly play: TogetherPlayViewModel,
  ) {
    super();
  }

  override onStart(): void {
    const { map, play } = this;
    let lastStatus = play.status.getValue();
    this.track(map.cameraMoves.listen(() => this.noteMove()));
    this.track(
      map.cameraRests.listen(() => {
        this.ownMoveEnd = 0;
      }),
    );
    this.track(play.position.subscribe(() => this.follow()));
    this.track(
      play.status.subscribe(() => {
        const status = play.status.getValue();
        if (lastStatus === 'readying' && status === 'ongoing') this.returnToPerson();
        // Reset the view, also if the user has moved the map.
        if (status === 'none') this.showPerson({ tilt: 0 }, farewellMs);
        lastStatus = status;
      }),
    );
    this.track(() => this.endLookingAround());
  }

  setShown(isShown: boolean): void {
    this.isShown = isShown;
    if (!isShown) return;
    this.endLookingAround();
    this.follow();
  }

  /** Moves to the user at once, with the workout's zoom. */
  returnToPerson(): void {
    this.play.routePreview.setValue(false);
    this.endLookingAround();
    this.follow({ zoom: workoutZoom, tilt: 0 }, approachMs);
  }

  private follow(camera: Partial<CameraPosition> = {}, durationMs = followMs): void {
    const { status, routePreview } = this.play;
    const isFollowing = this.isShown && status.getValue() !== 'none' && !routePreview.getValue();
    if (isFollowing && this.lookingAround === undefined) this.showPerson(camera, durationMs);
  }

  private showPerson(camera: Partial<CameraPosition>, durationMs: number): void {
    const point = this.play.position.getValue();
    if (isEmptyTrackPoint(point)) return;
    this.ownMoveEnd = performance.now() + durationMs + maxDelayMs;
    const target = new GeoPoint(point.latitude, point.longitude);
    this.map.moveCamera({ target, bearing: 0, ...camera }, durationMs);
  }

  private noteMove(): void {
    const isOwn = performance.now() < this.ownMoveEnd;
    if (!isOwn) this.lookAround();
  }

  /** Pauses the following. */
  lookAround(): void {
    if (this.play.status.getValue() === 'none') return;
    clearTimeout(this.lookingAround);
    this.lookingAround = setTimeout(() => {
      this.lookingAround = undefined;
      this.follow();
    }, lookAroundMs);
  }

  private endLookingAround(): void {
    clearTimeout(this.lookingAround);
    this.lookingAround = undefined;
  }
}
