import { togetherClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { wrapAsViewState } from '#/data/viewState';
import { toWgs84Message } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { Padding } from '#/platform/map/mapEngine';
import type { ListNearbyUserResponse_UserItem } from '#/proto/gen/together_pb';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { fetchRouteCards } from '../fetchRouteCards';
import { fetchRouteFinds, fetchRouteOnMap } from '../fetchRouteOnMap';
import type { RouteCardItem } from '../RouteCardItem';
import type { RouteOnMap } from '../routeChoice';

/** The map of a list shows the routes around its middle, wherever the person moves it. */
export type RouteMapMode = 'list' | 'detail';

/** A place on the chosen route that can be tapped, by the id of its point or of its report. */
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
/** Around places closer to each other lie the same routes. */
const samePlaceKm = 0.1;
const nearbyReach = 9999;
const peopleAtOnce = 10;

/**
 * What a map shows of routes: those around it, or one that is chosen, with what people have found there.
 * `RouteLayer` draws it.
 */
export class RouteMapModel extends BaseViewModel {
  /** The chosen route, as much of it as is here. */
  chosen: RouteOnMap | undefined;
  /** The one marker of the chosen route that is selected. */
  selected: RouteMarker | undefined;
  peopleNearby: readonly ListNearbyUserResponse_UserItem[] = [];
  /** What lies over the map, where a chosen route would be hidden; its label fits beside each end. */
  padding: Padding = { top: 180, right: 64, bottom: 350, left: 64 };

  private chosenId: string | undefined;
  /** Whoever shows the chosen route keeps it up to date. */
  private isAtHand = false;
  private isPaused = false;
  /** Routes are listed around it. */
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

  /** Those whose tracks are here; none while a route is chosen. */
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

  /** Around the middle of the map, unless another place is given. */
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
   * Shows the route with its points, its reports and the people near it. Chosen again, it gets what has
   * been added since.
   */
  async choose(id: string): Promise<void> {
    const isNewest = this.choices.begin();
    this.isAtHand = false;
    if (id !== this.chosenId) this.forgetChosen(id);
    const finds = fetchRouteFinds(id);
    const { data: route } = await wrapAsViewState(this.fetchRoute(id));
    if (!isNewest()) return;
    if (route && !this.chosen) this.draw(route);
    const { points, intelligence } = await finds;
    if (!isNewest()) return;
    if (!route || !points || !intelligence) showTextToast('没有加载出来，请稍后重试');
    if (!this.chosen) return;
    this.draw({
      ...this.chosen,
      points: points ?? this.chosen.points,
      intelligence: intelligence ?? this.chosen.intelligence,
    });
    await this.loadPeopleNearby();
  }

  /** For what people have added to the chosen route meanwhile. */
  readonly refreshChosen = (changedIds: readonly string[]): void => {
    const id = this.chosenId;
    if (id !== undefined && !this.isAtHand && changedIds.includes(id)) void this.choose(id);
  };

  /** Shows a route that is at hand, and asks the backend for nothing. */
  show(route: RouteOnMap): void {
    this.choices.begin();
    this.isAtHand = true;
    if (route.id !== this.chosenId) this.forgetChosen(route.id);
    this.draw(route);
  }

  /** Back to the routes around. */
  release(): void {
    if (this.chosenId === undefined) return;
    this.choices.begin();
    this.forgetChosen(undefined);
    this.reloadRoutesAround();
  }

  /** Selects the marker in place of any other, or none. */
  select(marker: RouteMarker | undefined): void {
    this.selected = marker;
    this.notify();
  }

  /** Moves the map so that all of the chosen route can be seen. */
  showWhole(): void {
    if (this.chosen) this.map.showAll(this.chosen.track, this.padding);
  }

  /** Replaces those that are shown. */
  async loadPeopleNearby(): Promise<void> {
    const { chosenId } = this;
    const centre = this.centre ?? this.chosen?.track[0];
    if (!centre) return;
    const { data } = await wrapAsViewState(
      togetherClient().callListNearbyUser({
        centerWgs84: toWgs84Message(centre),
        distance: nearbyReach,
        limit: peopleAtOnce,
      }),
    );
    if (!data || chosenId !== this.chosenId) return;
    this.peopleNearby = data.users;
    this.notify();
  }

  /** While a workout runs, the map shows no other routes. */
  pause(): void {
    this.isPaused = true;
    this.listLoads.begin();
    this.items = [];
    this.notify();
  }

  resume(): void {
    if (!this.isPaused) return;
    this.isPaused = false;
    this.reloadRoutesAround();
  }

  private reloadRoutesAround(): void {
    // Meanwhile the person has moved the map.
    const centre = this.mode === 'list' ? this.map.cameraPosition.target : this.centre;
    if (centre) void this.loadRoutesAround(centre);
  }

  private followCamera(target: Coordinates): void {
    if (this.chosenId !== undefined || this.isPaused) return;
    const isSamePlace = this.centre && distanceKm(this.centre, target) < samePlaceKm;
    if (!isSamePlace || this.hasTrouble) void this.loadRoutesAround(target);
  }

  /** Nothing of the last one is left when another is chosen. */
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

  /** A few at a time; answers whether all have come. */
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

  /** Each is asked for once. */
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

  /** A person who moves the map without a network hears of it once. */
  private tellTrouble(hasTrouble: boolean): void {
    if (hasTrouble && !this.hasTrouble) showTextToast('没有加载出来，请稍后重试');
    this.hasTrouble = hasTrouble;
  }
}
