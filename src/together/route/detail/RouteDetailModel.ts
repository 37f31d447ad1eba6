/*
 * Loads the data of a route's page and passes the track, the points and the reports on to the map
 * model. Each part is a view model of its own, and this model forwards their changes to its own
 * listeners. onStart subscribes to the parts and then loads them; once the record has settled, the
 * route's type follows and, unless the route is a downloaded one, the weather and the people
 * nearby. The record and the contributors can also come from a copy on the device.
 */
import { routeClient, togetherClient, weatherClient } from '#/data/clients';
import { AppException, isRefusal } from '#/data/errors';
import { wrapAsViewState } from '#/data/viewState';
import { isEmptyCurrentLocation } from '#/platform/location/currentLocation';
import { toWgs84Message } from '#/platform/location/datum';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { locationProvider } from '#/platform/location/locationProvider';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import type { GetRouteResponse, Route, RouteCategoryType } from '#/proto/gen/route_pb';
import type { ListActivitiesByRouteResponse_Item } from '#/proto/gen/together_pb';
import { noValue } from '#/widgets/format/numbers';
import { showLoadFailure } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { RouteMapModel } from '../shared/map/RouteMapModel';
import { findOfflineRoute, type OfflineRoute } from '../shared/offlineRoutes';
import { fetchRouteConfig } from '../shared/routeConfig';
import { decodeTrack } from '../shared/track';
import { listRouteTabs, type RouteTab } from './routeTabs';

/**
 * The route is required here although the answer may lack it: fetchRecord throws in that case.
 */
export interface RouteRecord {
  route: Route;
  /** In GCJ-02. */
  track: readonly GeoPoint[];
  creator: UserBaseProfile | undefined;
}

const shownContributors = 6;
const photosAtOnce = 30;
const walksAtOnce = 10;

/** One part of the page. Each part loads and fails independently. */
class RoutePart<Data> extends PagedListViewModel<Data> {
  /**
   * Takes a function and not a promise, so that each reload makes a new request.
   */
  constructor(private readonly fetch: () => Promise<Data>) {
    super();
  }

  protected load(): Promise<Data> {
    return this.fetch();
  }
}

/** The tracks that people have recorded on the route. */
class RouteWalks extends CursorPagedViewModel<ListActivitiesByRouteResponse_Item> {
  protected override readonly pageSize = walksAtOnce;
  private minFirstPage = 0;

  constructor(private readonly routeId: string) {
    super();
  }

  get shownCount(): number {
    return this.viewState.data?.items.length ?? 0;
  }

  /** Asks for one track more than before. */
  readonly refreshAfterUpload = (): Promise<void> => {
    // Must be set before the refresh, because fetchPage reads it. With 10 tracks shown, the next
    // first page asks for 11, which leaves room for the new one.
    this.minFirstPage = this.shownCount + 1;
    return this.refreshQuietly();
  };

  /** A refresh loads as many tracks as are shown, to keep the scroll position. */
  protected fetchPage(
    cursor: string,
    limit: number,
  ): Promise<FetchedPage<ListActivitiesByRouteResponse_Item>> {
    const { routeId, shownCount, minFirstPage } = this;
    // With a limit of 10 and 30 tracks shown, a refresh asks for 30 at once. Pages after the first
    // have a cursor and keep to the limit of 10.
    const firstPage = Math.max(limit, shownCount, minFirstPage);
    const pagination = { cursor, limit: cursor ? limit : firstPage };
    return togetherClient().callListActivitiesByRoute({ routeId, pagination });
  }
}

/** The page of one route. Each route has its own model, so late answers can't appear on another route's page. */
export class RouteDetailModel extends BaseViewModel {
  tab: RouteTab = 'reports';
  /** Empty while unknown. */
  temperature = '';

  readonly record = new RoutePart(() => this.fetchRecord());
  readonly reports = new RoutePart(async () => {
    const { items } = await routeClient().callListIntelligence({ routeId: this.routeId });
    return items;
  });
  readonly points = new RoutePart(async () => {
    const { points } = await routeClient().callListRoutePoints({ routeId: this.routeId });
    return points;
  });
  /**
   * Only one page is loaded here. The whole answer is kept, so its cursor stays available.
   */
  readonly photos = new RoutePart(() =>
    routeClient().callListMedia({
      routeId: this.routeId,
      pagination: { cursor: '', limit: photosAtOnce },
    }),
  );
  readonly contributors = new RoutePart(() => this.fetchContributors());
  readonly walks: RouteWalks;
  private type: RouteCategoryType | undefined;

  constructor(
    readonly routeId: string,
    /** Shows the downloaded copy where possible. */
    readonly isDownloaded: boolean,
    private readonly map: RouteMapModel,
  ) {
    super();
    // Made here because it needs routeId at once. The other parts get functions that read routeId
    // only when they run, since field initialisers may run before the constructor's parameters are
    // stored.
    this.walks = new RouteWalks(routeId);
  }

  /**
   * The record must stay first, because load waits for the first entry. Photos are left out for a
   * downloaded route, so they are neither loaded nor refreshed.
   */
  private get parts() {
    const { record, reports, points, contributors, walks, photos } = this;
    const parts = [record, reports, points, contributors, walks];
    return this.isDownloaded ? parts : [...parts, photos];
  }

  override onStart(): void {
    // The subscriptions come before the first load, so that no change of a part is missed.
    for (const part of this.parts) {
      this.track(part);
      this.track(part.subscribe(() => this.notify()));
    }
    // The map is drawn from these three parts. Changes of the others only reach the page.
    for (const part of [this.record, this.reports, this.points]) {
      this.track(part.subscribe(() => this.showOnMap()));
    }
    void this.load();
  }

  /** Also the retry after a failure. */
  readonly load = async (): Promise<void> => {
    // All parts start together, but only the record is awaited: the type needs its category, and
    // the weather may need the start of its track.
    const loads = this.parts.map((part) => part.reloadViewState());
    await loads[0];
    // The page may have been closed during the wait.
    if (this.isDisposed) return;
    this.showOnMap();
    void this.loadType();
    if (this.isDownloaded) return;
    void this.loadWeather();
    void this.map.loadPeopleNearby();
  };

  /** Reloads everything in the background when the route has changed. */
  readonly refresh = (changedIds: readonly string[]): void => {
    if (!changedIds.includes(this.routeId)) return;
    for (const part of this.parts) void part.refreshQuietly();
  };

  /**
   * The counts come from what is loaded so far, so the tabs can change while parts arrive, and a
   * part without data counts as 0. walkCount covers the loaded tracks only; hasMoreWalks tells
   * that there are more.
   */
  get tabs() {
    return listRouteTabs({
      reportCount: this.reports.viewState.data?.length ?? 0,
      pointCount: this.points.viewState.data?.length ?? 0,
      walkCount: this.walks.shownCount,
      hasMoreWalks: Boolean(this.walks.viewState.data?.nextCursor),
      type: this.type,
      isDownloaded: this.isDownloaded,
    });
  }

  selectTab(tab: RouteTab): void {
    // The tab switches at once with the data at hand. Reports and points are then loaded again on
    // each visit.
    this.tab = tab;
    this.notify();
    if (tab === 'reports') void this.reports.refresh();
    if (tab === 'points') void this.points.refresh();
  }

  /** Updates the map with the loaded parts. Does nothing before the track is loaded. */
  private showOnMap(): void {
    // Runs on each change of the three parts, so the map can get the track with empty lists first
    // and the points and reports later.
    const record = this.record.viewState.data;
    if (!record) return;
    const { title, totalMileageMeter } = record.route;
    this.map.show({
      id: this.routeId,
      title,
      lengthMetres: totalMileageMeter,
      track: record.track,
      points: this.points.viewState.data ?? [],
      intelligence: this.reports.viewState.data ?? [],
    });
  }

  private async fetchRecord(): Promise<RouteRecord> {
    // The downloaded copy has the same three fields as the answer and needs no conversion.
    const { route, creator, trackJson } = await this.fetchOrFind<
      Pick<GetRouteResponse, 'route' | 'trackJson' | 'creator'>
    >(
      () => routeClient().callGetRoute({ id: this.routeId }),
      (copy) => copy,
    );
    // Thrown so that the part ends in a failure that the page can show.
    if (!route) throw new AppException('这条路线不见了');
    return { route, creator, track: decodeTrack(trackJson) };
  }

  private fetchContributors(): Promise<UserBaseProfile[]> {
    const { routeId } = this;
    // The limit applies to the request only. Contributors from a downloaded copy are returned as
    // they are stored.
    const pagination = { cursor: '', limit: shownContributors };
    return this.fetchOrFind(
      async () => (await routeClient().callListRouteContributors({ routeId, pagination })).users,
      ({ contributors }) => contributors,
    );
  }

  /** Reads the downloaded copy if the page shows it, or if the network fails. */
  private async fetchOrFind<Answer>(
    fetch: () => Promise<Answer>,
    read: (copy: OfflineRoute) => Answer,
  ): Promise<Answer> {
    const find = () => findOfflineRoute(this.routeId);
    // A downloaded route whose copy isn't found goes on to the network.
    const copy = this.isDownloaded ? await find() : undefined;
    if (copy) return read(copy);
    try {
      return await fetch();
    } catch (error) {
      // A refusal is passed on, because an old copy would hide it. After other failures the copy
      // is tried, and a failed lookup counts as no copy, so the caller gets the error of the
      // request.
      const substitute = isRefusal(error) ? undefined : await find().catch(() => undefined);
      if (substitute) return read(substitute);
      throw error;
    }
  }

  /** Loads the type of the route, which decides about the tabs. */
  private async loadType(): Promise<void> {
    // Without a loaded record there is no category to look up.
    const categoryId = this.record.viewState.data?.route.categoryId;
    if (categoryId === undefined) return;
    const { data } = await wrapAsViewState(fetchRouteConfig());
    if (this.isDisposed) return;
    // People open their downloaded routes without a network.
    if (!data && !this.isDownloaded) showLoadFailure();
    // Stays undefined if the configuration couldn't be loaded or doesn't list the category.
    this.type = data?.routeCategories.find(({ id }) => id === categoryId)?.type;
    this.notify();
  }

  /** Loads the weather at the user's position, or else at the start of the route. */
  private async loadWeather(): Promise<void> {
    const person = await locationProvider.getCachedCurrentLocation();
    const start = this.record.viewState.data?.track[0];
    // Without a known position the first point of the track is used. If the track is missing or
    // empty too, no request is made and the temperature stays empty.
    const place = isEmptyCurrentLocation(person) ? start : person;
    if (!place) return;
    const request = { locationWgs84: toWgs84Message(place) };
    const answer = weatherClient().callGetLiveWeatherByLocation(request);
    const { data } = await wrapAsViewState(answer);
    if (!data?.liveWeather) return;
    const { temperature } = data.liveWeather;
    // Decimals are cut off towards zero: 21.8 gives 21℃ and -3.7 gives -3℃. An answer without a
    // finite number shows noValue, unlike the empty text before any answer.
    this.temperature = Number.isFinite(temperature) ? `${Math.trunc(temperature)}℃` : noValue;
    this.notify();
  }
}
