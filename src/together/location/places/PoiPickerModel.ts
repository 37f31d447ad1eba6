import { isEmptyCurrentLocation } from '#/platform/location/currentLocation';
import { distanceKm } from '#/platform/location/distance';
import { type Coordinates, GeoPoint } from '#/platform/location/geoPoint';
import { locationProvider } from '#/platform/location/locationProvider';
import { MapViewController } from '#/platform/map/MapViewController';
import type { PickedPlace } from '#/platform/map/searchPoiAround';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import {
  ensureCurrentCity,
  findOwnPosition,
  findStartingPlace,
  followStartingPlace,
} from '../shared/startingPlace';
import { PlaceSearch } from './PlaceSearch';

/** Shows a whole city. */
const cityZoom = 10;
/** Shows streets, so that the user can place the pin exactly. */
const streetZoom = 16;
const typingPauseMs = 500;
/** The map reports its centre with small rounding errors. Smaller moves count as none. */
const samePlaceKm = 0.001;

export class PoiPickerModel extends BaseViewModel {
  readonly map: MapViewController;
  readonly nearby = this.track(new PlaceSearch(() => this.notify()));
  readonly found = this.track(new PlaceSearch(() => this.notify()));
  /** The index in `nearby.places`. */
  selectedIndex = 0;
  keyword = '';
  isSearching = false;

  /** The position of the pin. During a camera move, its target. */
  private pin: Coordinates;
  /** Searches by keyword start from here: the initial position, or the user's own once it is known. */
  private home: Coordinates;
  /** The initial position of the pin. While the pin is still there, a better one may replace it. */
  private start: Coordinates;
  private isMapSent = false;
  private typing: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly zoom: number,
    /** The initial position of the pin, if there is one. */
    private readonly subject?: Coordinates,
  ) {
    super();
    const { position, isOwn } = findStartingPlace();
    const start = subject ? toGeoPoint(subject) : position;
    this.start = start;
    this.home = start;
    this.pin = start;
    this.map = new MapViewController({ target: start, zoom: isOwn || subject ? zoom : cityZoom });
  }

  override onStart(): void {
    this.track(
      this.map.cameraRests.listen(({ target }) => {
        this.isMapSent = false;
        this.followMap(target);
      }),
    );
    this.track(() => clearTimeout(this.typing));
    this.searchNearby();
    if (this.subject) return;
    this.startInCity();
    void this.startAtPerson();
  }

  readonly searchNearby = (): void => {
    this.selectedIndex = 0;
    this.nearby.search(this.pin);
  };

  readonly showOwnPosition = async (): Promise<void> => {
    const position = await findOwnPosition();
    if (!position || this.isDisposed) return;
    this.home = position;
    this.sendMap(position);
    this.searchNearby();
  };

  readonly selectNearby = (index: number): void => {
    const place = this.nearby.places[index];
    if (place) this.select(place, this.nearby.places, index);
  };

  readonly selectFound = (index: number): void => {
    const { places } = this.found;
    const place = places[index];
    if (!place) return;
    this.select(place, [place, ...places.filter((other) => other !== place)], 0);
    this.changeKeyword('');
    this.leaveSearch();
  };

  readonly enterSearch = (): void => {
    this.isSearching = true;
    this.notify();
  };

  readonly leaveSearch = (): void => {
    this.isSearching = false;
    this.notify();
  };

  readonly changeKeyword = (keyword: string): void => {
    this.keyword = keyword;
    clearTimeout(this.typing);
    if (keyword.trim()) this.typing = setTimeout(this.searchKeyword, typingPauseMs);
    else this.found.clear();
    this.notify();
  };

  readonly searchKeyword = (): void => {
    this.found.search(this.home, this.keyword);
  };

  /** Returns the selected place with the position of the pin. Undefined if no place is found there. */
  async confirmPickedPlace(): Promise<PickedPlace | undefined> {
    // The map may still be moving after a drag.
    if (!this.isMapSent) this.followMap(this.map.cameraPosition.target);
    await this.nearby.waitForLatest();
    const place = this.nearby.places[this.selectedIndex];
    const { latitude, longitude } = this.pin;
    return place && { ...place, latitude, longitude };
  }

  /** After a reload, the city is known later than the page opens. */
  private startInCity(): void {
    this.track(
      followStartingPlace(({ position, isOwn }) => {
        if (!isOwn) this.startAt(position, cityZoom);
      }),
    );
    ensureCurrentCity();
  }

  private async startAtPerson(): Promise<void> {
    const location = await locationProvider.getCachedCurrentLocation();
    if (!this.isDisposed && !isEmptyCurrentLocation(location)) this.startAt(location, this.zoom);
  }

  /** Moves the pin to a position that becomes known late, unless the user has moved it already. */
  private startAt(position: Coordinates, zoom: number): void {
    this.home = position;
    if (this.pin !== this.start || areSamePlace(position, this.start)) return;
    this.start = position;
    this.sendMap(position, zoom);
    this.searchNearby();
  }

  private select(place: PickedPlace, places: readonly PickedPlace[], index: number): void {
    this.sendMap(place);
    this.selectedIndex = index;
    this.nearby.show(places);
  }

  private sendMap(
    position: Coordinates,
    zoom = Math.max(streetZoom, this.map.cameraPosition.zoom),
  ): void {
    // A running camera move ends first and emits `cameraRests`, so set `isMapSent` after this call.
    this.map.moveCamera({ target: toGeoPoint(position), bearing: 0, tilt: 0, zoom });
    this.isMapSent = true;
    this.pin = position;
  }

  private followMap(target: Coordinates): void {
    if (areSamePlace(target, this.pin)) return;
    this.pin = target;
    this.searchNearby();
  }
}

const areSamePlace = (one: Coordinates, other: Coordinates) => distanceKm(one, other) < samePlaceKm;

const toGeoPoint = ({ latitude, longitude }: Coordinates) => new GeoPoint(latitude, longitude);
