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

/** Shows a city with what lies around it. */
const cityZoom = 10;
/** Shows the streets, between which the pin is put. */
const streetZoom = 16;
const typingPauseMs = 500;
/** The map counts its middle a little differently from the place that it was sent to. */
const samePlaceKm = 0.001;

export class PoiPickerModel extends BaseViewModel {
  readonly map: MapViewController;
  readonly nearby = this.track(new PlaceSearch(() => this.notify()));
  readonly found = this.track(new PlaceSearch(() => this.notify()));
  /** Among the places nearby. */
  selectedIndex = 0;
  keyword = '';
  isSearching = false;

  /** Where the pin stands, or where the map is taking it. */
  private pin: Coordinates;
  /** Where the map began, or where the person was found since: a place is searched for from here. */
  private home: Coordinates;
  /** The pin stands there until the person begins to choose. */
  private start: Coordinates;
  private isMapSent = false;
  private typing: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly zoom: number,
    /** The map begins there, wherever the person is. */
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

  /** The selected place, standing where the pin does. None while none is known there. */
  async confirmPickedPlace(): Promise<PickedPlace | undefined> {
    // The map may still glide from the last push.
    if (!this.isMapSent) this.followMap(this.map.cameraPosition.target);
    await this.nearby.waitForLatest();
    const place = this.nearby.places[this.selectedIndex];
    const { latitude, longitude } = this.pin;
    return place && { ...place, latitude, longitude };
  }

  /** After a reload nobody knows yet which one it is. */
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

  /** For a place that becomes known late: whoever has begun to choose stays where they are. */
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
    // A map that glides comes to rest first, and says so.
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
