import { GeoPoint } from '#/platform/location/geoPoint';
import { isEmptyTrackPoint } from '#/platform/location/trackPoint';
import type { CameraPosition } from '#/platform/map/camera';
import type { MapViewController } from '#/platform/map/MapViewController';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';

/** Shows the next bends of a path. */
const workoutZoom = 19;
const approachMs = 500;
const farewellMs = 400;
const followMs = 250;
/** A slow phone may take so much longer for a move. */
const longestDelayMs = 2000;
const lookAroundMs = 10_000;

/**
 * Keeps the person in the middle of the map while a workout runs. Whoever moves the map looks around in
 * peace, and is found again ten seconds after the last move.
 */
export class CameraFollower extends BaseViewModel {
  private isShown = false;
  /** Moves until then are the follower's own, unless the map has come to rest before. */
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
        // Whoever looked around meanwhile begins anew from where they are.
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

  /** At once and from near, whatever the map shows. */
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
    this.ownMoveEnd = performance.now() + durationMs + longestDelayMs;
    const target = new GeoPoint(point.latitude, point.longitude);
    this.map.moveCamera({ target, bearing: 0, ...camera }, durationMs);
  }

  private noteMove(): void {
    const isOwn = performance.now() < this.ownMoveEnd;
    if (!isOwn) this.lookAround();
  }

  /** Leaves the map to the person for a while. */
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
