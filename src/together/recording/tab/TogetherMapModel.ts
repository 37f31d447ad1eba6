import { wrapAsViewState } from '#/data/viewState';
import { distanceKm } from '#/platform/location/distance';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { startHeading, stopHeading } from '#/platform/location/heading';
import { MapViewController } from '#/platform/map/MapViewController';
import type { Padding } from '#/platform/map/mapEngine';
import { whenIdle } from '#/platform/whenIdle';
import { followChanges } from '#/services/changes';
import { TogetherMapItems } from '#/together/finds/shared/TogetherMapItems';
import { takeLiveSession } from '#/together/live/shared/takeLiveSession';
import {
  findOwnPosition,
  findStartingPlace,
  followStartingPlace,
} from '#/together/location/shared/startingPlace';
import { keepUsedRoute } from '#/together/route/shared/keepUsedRoute';
import { RouteMapModel } from '#/together/route/shared/map/RouteMapModel';
import { refreshUsedRoute } from '#/together/route/shared/refreshUsedRoute';
import type { RouteOnMap } from '#/together/route/shared/routeChoice';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { checkWorkoutPermissions } from '../permissions/checkWorkoutPermissions';
import { takePlayViewModel } from '../recorder/takePlayViewModel';
import { sendWorkout } from '../shared/unsentWorkouts';
import { CameraFollower } from './CameraFollower';
import { TrackDrawer } from './TrackDrawer';

/** Shows a whole city. */
const cityZoom = 11.5;
/** Shows the surroundings of the user. */
const personZoom = 14;
/** The map reports its centre with small rounding errors. Smaller moves count as none. */
const samePlaceKm = 0.01;
/** The live connection waits until the map is drawn, but no longer than this. */
const linkTimeoutMs = 2000;
const previewMs = 1000;
/** Space for the name of the route at the top and the start button at the bottom. */
const restPadding: Padding = { top: 150, right: 64, bottom: 110, left: 64 };
/** Space for the figures, a notice and the name of the route. The map itself continues below the controls. */
const workoutPadding: Padding = { top: 320, right: 80, bottom: 215, left: 64 };
/** On small phones, the figures need less space. */
const smallWorkoutPadding: Padding = { ...workoutPadding, top: 225 };
const smallHeight = 640;

/** The map on the main page. Shows the routes around, the used route and the current workout. */
export class TogetherMapModel extends BaseViewModel {
  readonly map: MapViewController;
  readonly routes: RouteMapModel;
  readonly play = takePlayViewModel();
  readonly live = takeLiveSession(this.play);
  /** True if the last workout was never ended. The user can continue it, also without a route. */
  hasUnfinished = false;
  /** The ids of finished workouts that aren't uploaded yet. */
  unsentIds: readonly string[] = [];
  readonly camera: CameraFollower;
  /** The campaigns, pets and chests on the map. */
  readonly items: TogetherMapItems;
  private readonly trackDrawer: TrackDrawer;
  private start: GeoPoint;
  private isShown = false;
  private callOffLink = () => {};
  private drawnRoute: RouteOnMap | undefined;

  constructor() {
    super();
    const { position } = findStartingPlace();
    this.start = position;
    this.map = new MapViewController({ target: position, zoom: cityZoom });
    this.routes = new RouteMapModel(this.map, 'list');
    this.routes.padding = restPadding;
    this.camera = new CameraFollower(this.map, this.play);
    this.trackDrawer = new TrackDrawer(this.map, this.play);
    this.items = new TogetherMapItems(this);
  }

  override onStart(): void {
    this.track(this.routes).onStart();
    this.track(this.camera).onStart();
    this.track(this.trackDrawer).onStart();
    this.track(this.items).onStart();
    this.track(followStartingPlace(({ position }) => this.beginAt(position)));
    this.track(keepUsedRoute());
    this.track(
      followChanges(({ subject }) => {
        if (subject === 'workout') void this.readRecords();
      }),
    );
    this.track(this.play.status.subscribe(() => this.followStatus()));
    this.followStatus();
  }

  /** Call when the map becomes visible or hidden. Positions are needed only while it is visible. */
  setShown(isShown: boolean): void {
    this.isShown = isShown;
    this.play.setShown(isShown);
    this.callOffLink();
    if (isShown) this.callOffLink = whenIdle(() => void this.live.open(), linkTimeoutMs);
    this.camera.setShown(isShown);
    this.trackDrawer.setShown(isShown);
  }

  /** Shows the used route, or the routes around if the user has given it up. */
  drawUsedRoute(route: RouteOnMap | undefined): void {
    if (route === this.drawnRoute) return;
    const isOther = route?.id !== this.drawnRoute?.id;
    this.drawnRoute = route;
    if (!route) {
      this.routes.release();
      return;
    }
    this.routes.show(route);
    if (!isOther) return;
    // The stored route may be outdated.
    void refreshUsedRoute();
    // During a workout, the user needs the map around them, not the whole route.
    if (this.isRecording) this.camera.returnToPerson();
  }

  /** Call it during a tap: it may ask for permissions. */
  readonly startWorkout = async (): Promise<void> => {
    void startHeading();
    await this.play.requestWorkoutStart(checkWorkoutPermissions);
  };

  readonly showOwnPosition = async (): Promise<void> => {
    if (this.isRecording) {
      this.camera.returnToPerson();
      return;
    }
    const position = await findOwnPosition();
    if (!position || this.isDisposed) return;
    const zoom = Math.max(personZoom, this.map.cameraPosition.zoom);
    this.map.moveCamera({ target: position, bearing: 0, tilt: 0, zoom });
    if (this.isShown) this.play.setShown(true);
  };

  readonly sendWorkouts = async (): Promise<void> => {
    for (const id of this.unsentIds) await sendWorkout(this.play.repository.userId, id);
  };

  /** Shows the whole route until the user returns to their position. */
  readonly previewRoute = (): void => {
    if (!this.drawnRoute) return;
    this.play.routePreview.setValue(true);
    this.map.showAll(this.drawnRoute.track, this.padding, previewMs);
  };

  /** The parts of the map that are covered at each edge. */
  get padding(): Padding {
    if (!this.isRecording) return restPadding;
    return window.innerHeight > smallHeight ? workoutPadding : smallWorkoutPadding;
  }

  private get isRecording(): boolean {
    return this.play.status.getValue() !== 'none';
  }

  private followStatus(): void {
    if (this.isRecording) {
      this.hasUnfinished = false;
      this.routes.pause();
      return;
    }
    stopHeading();
    this.routes.resume();
    void this.readRecords();
  }

  private async readRecords(): Promise<void> {
    const { repository } = this.play;
    const { data: unfinished } = await wrapAsViewState(repository.findLatestUnfinishedActivity());
    const { data: unsent = [] } = await wrapAsViewState(repository.listUnsyncedLocalActivities());
    this.hasUnfinished = unfinished !== undefined && !this.isRecording;
    this.unsentIds = unsent.map(({ id }) => id);
    this.notify();
  }

  /** Moves the map to the user's position or city, unless they have moved the map or it shows a route. */
  private beginAt(position: GeoPoint): void {
    const hasMoved = distanceKm(this.map.cameraPosition.target, this.start) > samePlaceKm;
    this.start = position;
    if (!hasMoved && !this.drawnRoute && !this.isRecording) {
      this.map.moveCamera({ target: position });
    }
  }
}
