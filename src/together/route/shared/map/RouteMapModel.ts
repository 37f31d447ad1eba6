import { togetherClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { wrapAsViewState } from '#/data/viewState';
import { toWgs84Message } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { Padding } from '#/platform/map/mapEngine';
import type { ListNearbyUserResponse_UserItem } from '#/proto/gen/together_pb';
import { showLoadFailure } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { fetchRouteCards } from '../fetchRouteCards';
import { fetchRouteFinds, fetchRouteOnMap } from '../fetchRouteOnMap';
import type { RouteCardItem } from '../RouteCardItem';
import type { RouteOnMap } from '../routeChoice';

/** In mode "list", the map shows the routes around its centre and follows the user's moves. */
export type RouteMapMode = 'list' | 'detail';

/** A marker of the chosen route. The id is that of a point or a report. */
export interface RouteMarker {
  kind: 'point' | 'report';
  id: string;
}

export interface RouteAround {
  item: RouteCardItem;
  route: RouteOnMap;
}

const routesAtOnce = 10;
const tracksAtOnce = 3;
/** A shorter move of the map doesn't reload the routes around. */
const samePlaceKm = 0.1;
const nearbyMetres = 9999;
const peopleAtOnce = 10;

/**
 * Holds the routes of a map: either those around, or a chosen one with its points and reports. `RouteLayer` draws them.
 */
export class RouteMapModel extends BaseViewModel {
  /** The chosen route. Undefined while it loads. */
  chosen: RouteOnMap | undefined;
  /** The selected marker of the chosen route. */
  selected: RouteMarker | undefined;
  peopleNearby: readonly ListNearbyUserResponse_UserItem[] = [];
  /** The covered parts of the map, plus space for the label at the end of the route. */
  padding: Padding = { top: 180, right: 64, bottom: 350, left: 64 };

  private chosenId: string | undefined;
  /** True if the page itself reloads the chosen route and passes it to `show`. */
  private isUpdatedByPage = false;
  private isPaused = false;
  /** The place whose surrounding routes are listed. */
  private centre: Coordinates | undefined;
  private categoryId: string | undefined;
  private items: readonly RouteCardItem[] = [];
  private hasTrouble = false;
  private readonly requests = new Map<string, Promise<RouteOnMap>>();
  private readonly routes = new Map<string, RouteOnMap>();
  private readonly listLoads = this.track(new LoadOrder());
  private readonly choices = this.track(new LoadOrder());

  constructor(
    readonly map: MapViewController,
    readonly mode: RouteMapMode,
  ) {
    super();
  }

  override onStart(): void {
    if (this.mode === 'list') {
      this.track(this.map.cameraRests.listen(({ target }) => this.followCamera(target)));
    }
  }

  /** The routes around that are loaded already. Empty while a route is chosen. */
  get routesAround(): RouteAround[] {
    if (this.chosenId !== undefined) return [];
    return this.items.flatMap((item) => {
      const route = this.routes.get(item.id);
      return route?.track.length ? { item, route } : [];
    });
  }

  showCategory(categoryId: string | undefined): Promise<void> {
    this.categoryId = categoryId;
    return this.loadRoutesAround();
  }

  /** Loads the routes around the given place, or else around the centre of the map. */
  async loadRoutesAround(centre: Coordinates = this.map.cameraPosition.target): Promise<void> {
    this.centre = centre;
    if (this.isPaused) return;
    const isNewest = this.listLoads.begin();
    const { categoryId } = this;
    const query = { near: centre, categoryId, limit: routesAtOnce };
    const { data } = await wrapAsViewState(fetchRouteCards(query));
    if (!isNewest()) return;
    if (data) {
      this.items = data.items;
      this.notify();
    }
    const haveAllCome = data && (await this.loadTracks(data.items, isNewest));
    if (isNewest()) this.tellTrouble(!haveAllCome);
  }

  /**
   * Loads a route with its points, its reports and the people near it, and shows it. Reloads the points and reports of
   * the route that is shown already.
   */
  async choose(id: string): Promise<void> {
    const isNewest = this.choices.begin();
    this.isUpdatedByPage = false;
    if (id !== this.chosenId) this.forgetChosen(id);
    const finds = fetchRouteFinds(id);
    const { data: route } = await wrapAsViewState(this.fetchRoute(id));
    if (!isNewest()) return;
    if (route && !this.chosen) this.draw(route);
    const { points, intelligence } = await finds;
    if (!isNewest()) return;
    if (!route || !points || !intelligence) showLoadFailure();
    if (!this.chosen) return;
    this.draw({
      ...this.chosen,
      points: points ?? this.chosen.points,
      intelligence: intelligence ?? this.chosen.intelligence,
    });
    await this.loadPeopleNearby();
  }

  /** Reloads the chosen route after a change, unless the page does that. */
  readonly refreshChosen = (changedIds: readonly string[]): void => {
    const id = this.chosenId;
    if (id !== undefined && !this.isUpdatedByPage && changedIds.includes(id)) void this.choose(id);
  };

  /** Shows a route that the caller has loaded. */
  show(route: RouteOnMap): void {
    this.choices.begin();
    this.isUpdatedByPage = true;
    if (route.id !== this.chosenId) this.forgetChosen(route.id);
    this.draw(route);
  }

  /** Shows the routes around again. */
  release(): void {
    if (this.chosenId === undefined) return;
    this.choices.begin();
    this.forgetChosen(undefined);
    void this.loadRoutesAround();
  }

  /** Selects only this marker, or none. */
  select(marker: RouteMarker | undefined): void {
    this.selected = marker;
    this.notify();
  }

  /** Moves the map so that the whole route is visible. */
  showWhole(): void {
    if (this.chosen) this.map.showAll(this.chosen.track, this.padding);
  }

  /** Reloads the people near the map's centre or the start of the route. */
  async loadPeopleNearby(): Promise<void> {
    const { chosenId } = this;
    const centre = this.centre ?? this.chosen?.track[0];
    if (!centre) return;
    const { data } = await wrapAsViewState(
      togetherClient().callListNearbyUser({
        centerWgs84: toWgs84Message(centre),
        distance: nearbyMetres,
        limit: peopleAtOnce,
      }),
    );
    if (!data || chosenId !== this.chosenId) return;
    this.peopleNearby = data.users;
    this.notify();
  }

  /** Hides the routes around during a workout. */
  pause(): void {
    this.isPaused = true;
    this.listLoads.begin();
    this.items = [];
    this.notify();
  }

  resume(): void {
    if (!this.isPaused) return;
    this.isPaused = false;
    void this.loadRoutesAround();
  }

  private followCamera(target: Coordinates): void {
    if (this.chosenId !== undefined || this.isPaused) return;
    const isSamePlace = this.centre && distanceKm(this.centre, target) < samePlaceKm;
    if (!isSamePlace || this.hasTrouble) void this.loadRoutesAround(target);
  }

  /** Clears everything that belongs to the last route. */
  private forgetChosen(nextId: string | undefined): void {
    this.chosenId = nextId;
    this.chosen = undefined;
    this.selected = undefined;
    this.peopleNearby = [];
    this.notify();
  }

  private draw(route: RouteOnMap): void {
    const hasTrack = this.chosen !== undefined && this.chosen.track.length > 0;
    this.chosen = route;
    if (!hasTrack) this.showWhole();
    this.notify();
  }

  /** Loads a few tracks at a time. Resolves with true if all have succeeded. */
  private async loadTracks(
    items: readonly RouteCardItem[],
    isNewest: () => boolean,
  ): Promise<boolean> {
    let haveAllCome = true;
    const waiting = items.values();
    const loadNext = async () => {
      for (const { id } of waiting) {
        if (!isNewest()) return;
        const { state } = await wrapAsViewState(this.fetchRoute(id));
        if (state !== 'success') haveAllCome = false;
        this.notify();
      }
    };
    await Promise.all(Array.from({ length: tracksAtOnce }, loadNext));
    return haveAllCome;
  }

  /** Loads each route only once. */
  private fetchRoute(id: string): Promise<RouteOnMap> {
    const begun = this.requests.get(id);
    if (begun) return begun;
    const request = fetchRouteOnMap(id);
    this.requests.set(id, request);
    request.then(
      (route) => this.routes.set(id, route),
      () => this.requests.delete(id),
    );
    return request;
  }

  /** Shows a toast for the first failure only, not after each move of the map. */
  private tellTrouble(hasTrouble: boolean): void {
    if (hasTrouble && !this.hasTrouble) showLoadFailure();
    this.hasTrouble = hasTrouble;
  }
}
