import { wrapAsViewState } from '#/data/viewState';
import { waitForRest } from '#/navigation/rest';
import { distanceKm } from '#/platform/location/distance';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { startHeading, stopHeading } from '#/platform/location/heading';
import { MapViewController } from '#/platform/map/MapViewController';
import type { Padding } from '#/platform/map/mapEngine';
import { whenIdle } from '#/platform/whenIdle';
import { followChanges } from '#/services/changes';
import { TogetherMapItems } from '#/together/finds/shared/TogetherMapItems';
import { takeLiveSession } from '#/together/live/shared/takeLiveSession';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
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

/** Shows a city with the routes around it. */
const cityZoom = 11.5;
/** Shows the ways that lead away from somebody. */
const personZoom = 14;
/** The map counts its middle a little differently from the place that it was sent to. */
const samePlaceKm = 0.01;
/** The map comes first, but it may keep a slow phone busy for long. */
const latestLinkMs = 2000;
const previewMs = 1000;
/** For the route's name above and the button that starts a workout below. */
const restPadding: Padding = { top: 150, right: 64, bottom: 110, left: 64 };
/** For the figures with a notice and the route's name; the map ends far below the controls. */
const workoutPadding: Padding = { top: 320, right: 80, bottom: 215, left: 64 };
/** There the figures stand at the top. */
const smallWorkoutPadding: Padding = { ...workoutPadding, top: 225 };
const smallHeight = 640;

/** The map on the main page: the routes around, the one that the person uses, and their workout. */
export class TogetherMapModel extends BaseViewModel {
  readonly map: MapViewController;
  readonly routes: RouteMapModel;
  readonly play = takePlayViewModel();
  readonly live = takeLiveSession(this.play);
  /** A workout was never ended: it can go on, also without a route. */
  hasUnfinished = false;
  /** Finished ones that are on this phone only. */
  unsentIds: readonly string[] = [];
  readonly camera: CameraFollower;
  /** Campaigns, pets and chests. */
  readonly items: TogetherMapItems;
  private readonly trackDrawer: TrackDrawer;
  private start: GeoPoint;
  private isShown = false;
  private callOffLink = () => {};
  private drawnRoute: RouteOnMap | undefined;
  /** From before a reload: the person has been asked about its maps already. */
  private returnedRoute: RouteOnMap | undefined;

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
    this.track(
      keepUsedRoute((route) => {
        this.returnedRoute = route;
      }),
    );
    this.track(
      followChanges(({ subject }) => {
        if (subject === 'workout') void this.readRecords();
      }),
    );
    this.track(this.play.status.subscribe(() => this.followStatus()));
    this.followStatus();
  }

  /** While the person has the map before them, it knows where they are. */
  setShown(isShown: boolean): void {
    this.isShown = isShown;
    this.play.setShown(isShown);
    this.callOffLink();
    if (isShown) this.callOffLink = whenIdle(() => void this.live.open(), latestLinkMs);
    this.camera.setShown(isShown);
    this.trackDrawer.setShown(isShown);
  }

  /** Draws the route that the person has begun to use, or gives up. */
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
    // It may be known from long ago, or from the phone alone.
    void refreshUsedRoute();
    // Whoever is on their way looks for the next bend, not for the whole route.
    if (this.isRecording) this.camera.returnToPerson();
    if (route === this.returnedRoute) return;
    // It may ask a question, which the page that is closing would take along.
    void waitForRest().then(() => keepRouteMaps(route.track));
  }

  /** For a tap: the phone asks the person what it must know, and only then. */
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

  /** The whole route, until the person wants to see themselves again. */
  readonly previewRoute = (): void => {
    if (!this.drawnRoute) return;
    this.play.routePreview.setValue(true);
    this.map.showAll(this.drawnRoute.track, this.padding, previewMs);
  };

  /** What lies over the edges of the map now. */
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

  /** Whoever has moved the map, or has it show a route, stays there. */
  private beginAt(position: GeoPoint): void {
    const hasMoved = distanceKm(this.map.cameraPosition.target, this.start) > samePlaceKm;
    this.start = position;
    if (!hasMoved && !this.drawnRoute && !this.isRecording) {
      this.map.moveCamera({ target: position });
    }
  }
}
