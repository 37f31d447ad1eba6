import { waitForRest } from '#/navigation/rest';
import { distanceKm } from '#/platform/location/distance';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { locationProvider } from '#/platform/location/locationProvider';
import { MapViewController } from '#/platform/map/MapViewController';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import {
  findOwnPosition,
  findStartingPlace,
  followStartingPlace,
} from '#/together/location/shared/startingPlace';
import { RouteMapModel } from '#/together/route/shared/map/RouteMapModel';
import type { RouteOnMap } from '#/together/route/shared/routeChoice';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

/** Shows a city with the routes around it. */
const cityZoom = 11.5;
/** Shows the ways that lead away from somebody. */
const personZoom = 14;
/** The map counts its middle a little differently from the place that it was sent to. */
const samePlaceKm = 0.01;

/** The map on the main page: the routes around, or the one that the person uses. */
export class TogetherMapModel extends BaseViewModel {
  readonly map: MapViewController;
  readonly routes: RouteMapModel;
  private start: GeoPoint;
  private isShown = false;
  private drawnRoute: RouteOnMap | undefined;

  constructor() {
    super();
    const { position } = findStartingPlace();
    this.start = position;
    this.map = new MapViewController({ target: position, zoom: cityZoom });
    this.routes = new RouteMapModel(this.map, 'list');
    this.routes.padding = { top: 150, right: 64, bottom: 50, left: 64 };
  }

  override onStart(): void {
    this.track(this.routes).onStart();
    this.track(followStartingPlace(({ position }) => this.beginAt(position)));
  }

  /** While the person has the map before them, it knows where they are. */
  setShown(isShown: boolean): void {
    this.isShown = isShown;
    if (isShown) void this.followPerson();
    else locationProvider.stopLocation();
  }

  /** Draws the route that the person has begun to use, or gives up. */
  drawUsedRoute(route: RouteOnMap | undefined): void {
    if (route === this.drawnRoute) return;
    this.drawnRoute = route;
    if (!route) {
      this.routes.release();
      return;
    }
    this.routes.show(route);
    // It may ask a question, which the page that is closing would take along.
    void waitForRest().then(() => keepRouteMaps(route.track));
  }

  readonly showOwnPosition = async (): Promise<void> => {
    const position = await findOwnPosition();
    if (!position || this.isDisposed) return;
    const zoom = Math.max(personZoom, this.map.cameraPosition.zoom);
    this.map.moveCamera({ target: position, bearing: 0, tilt: 0, zoom });
    if (this.isShown) void this.followPerson();
  };

  private async followPerson(): Promise<void> {
    await locationProvider.startContinuousLocation();
    if (!this.isShown) locationProvider.stopLocation();
  }

  /** Whoever has moved the map, or has it show a route, stays there. */
  private beginAt(position: GeoPoint): void {
    const hasMoved = distanceKm(this.map.cameraPosition.target, this.start) > samePlaceKm;
    this.start = position;
    if (!hasMoved && !this.drawnRoute) this.map.moveCamera({ target: position });
  }
}
