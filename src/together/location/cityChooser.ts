/*
 * Decides which city the app shows, from the position, the stored cities, the user's choice and
 * the default of the configuration. Loads and manual choices each begin a new decision, and an
 * older one that finishes late may no longer change the shown city. Results go into the notifiers
 * of `state`; the tags follow from the shown city and the cached configuration. The city of the
 * last position and the chosen city are stored under separate keys for the next start.
 */
import { clone, equals } from '@bufbuild/protobuf';
import { ErrorCode } from '#/data/errors';
import { LoadOrder } from '#/data/LoadOrder';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { newFailedViewState, newLoadingViewState, newSuccessViewState } from '#/data/viewState';
import { isEmptyCurrentLocation } from '#/platform/location/currentLocation';
import { locationProvider } from '#/platform/location/locationProvider';
import { getPlatformPermissionStatus } from '#/platform/permissions/permissions';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  OperationalConfig_CitySchema as CitySchema,
  type OperationalConfig,
} from '#/proto/gen/peltra/config_pb';
import { type City, type CityAndTagsModel, unlocatedCityName } from '#/services/cityAndTags';
import {
  cachedOperationalConfig,
  ensureOperationalConfig,
  watchOperationalConfig,
} from '#/services/operationalConfig';
import { requestAppPermissions } from '#/widgets/permission/appPermissions';
import { selectCityTags, selectDefaultCity } from './cities';
import { openCityPage } from './routes';
import { findCityByLocation } from './shared/cityByLocation';

const lastCityKey = 'last_city_info';
const chosenCityKey = 'chosen_city_info';
const locatingName = '定位中…';
/**
 * After this time without a position, the page shows the last or the default city. The city of the position replaces it
 * later.
 */
const positionTimeoutMs = 1000;

type CityState = Pick<CityAndTagsModel, 'currentCity' | 'locatedCity' | 'cityTags'>;

export class CityChooser {
  /** Drops late answers: a late position never replaces a later choice. */
  private readonly decisions = new LoadOrder();
  /**
   * Keeps `recheckLocationPermission` from touching a city the user chose.
   */
  private isChosenByHand = false;
  private isFollowingConfig = false;

  constructor(private readonly state: CityState) {}

  async loadCurrentCity(): Promise<void> {
    // Has to come before the first `await`: a choice made during the reads below then outdates
    // this load.
    const isNewest = this.decide();
    if (this.state.currentCity.getValue().state === 'failed') {
      this.state.currentCity.setValue(newLoadingViewState());
    }
    const [stored, chosen] = await Promise.all([readCity(lastCityKey), readCity(chosenCityKey)]);
    if (stored) this.state.locatedCity.setValue(stored);
    if (!(await locationProvider.checkLocationPermission())) {
      const config = await ensureOperationalConfig();
      if (!isNewest()) return;
      // Restores the mark that `decide` cleared, so a choice from an earlier run counts as one
      // again.
      this.isChosenByHand = chosen !== undefined;
      this.showCityOrDefault(
        config,
        chosen ? { city: chosen } : { displayName: unlocatedCityName },
      );
      return;
    }

    // The city of the last position goes before an earlier choice, since the permission is granted
    // here.
    const known = stored ?? chosen;
    // Bridges the wait for the position. Without a cached configuration the city would appear
    // without its tags.
    if (known && cachedOperationalConfig() && isNewest()) this.showCity(known);
    // Started before the configuration is awaited, so both run at the same time.
    const locating = this.locate();
    // A city found after 300 ms is `inTime`. If it takes 2000 ms, the pause wins with undefined,
    // the known or default city is shown, and the second `show` replaces it.
    const [config, inTime] = await Promise.all([
      ensureOperationalConfig(),
      Promise.race([locating, pause(positionTimeoutMs)]),
    ]);
    const show = (located: City | undefined) => {
      // Set both at once, so that no list is loaded for a city that is replaced at once.
      if (located) this.state.locatedCity.setValue(located);
      // A late position still updates `locatedCity`, but leaves the shown city alone once a newer
      // decision exists.
      if (isNewest()) this.showCityOrDefault(config, { city: located ?? known });
    };
    show(inTime);
    const located = await locating;
    if (located && !inTime) show(located);
    if (isEmptyCurrentLocation(locationProvider.currentLocation)) this.awaitLateFix(isNewest);
  }

  /** The phone may find its position after the request has timed out: then load again. */
  private awaitLateFix(isNewest: () => boolean): void {
    const stop = locationProvider.currentLocationStream.listen(() => {
      // Stops first, so one position starts at most one new load.
      stop();
      if (isNewest()) void this.loadCurrentCity();
    });
  }

  async pickCity(): Promise<boolean> {
    const { data: shown } = this.state.currentCity.getValue();
    // The placeholder name doubles as the sign that the position is missing. After a granted
    // permission the city page stays closed.
    if (shown?.name === unlocatedCityName && (await this.askForPosition(shown))) return true;
    const city = await openCityPage();
    return city !== undefined && this.selectCity(city);
  }

  async recheckLocationPermission(): Promise<void> {
    const { data: shown } = this.state.currentCity.getValue();
    // Nothing is shown while loading or after a failure, so there is no name to correct.
    if (!shown || this.isChosenByHand) return;
    const status = await getPlatformPermissionStatus('geolocation');
    const isUnlocated = shown.name === unlocatedCityName;
    if (status === 'granted' && isUnlocated) await this.loadCurrentCity();
    if (status === 'permanentlyDenied' && !isUnlocated) {
      this.showCity(renameCity(shown, unlocatedCityName));
    }
  }

  /** Returns false if the city is shown already. */
  private selectCity(city: City): boolean {
    const { data: shown } = this.state.currentCity.getValue();
    // Compares all fields, not just the id. Shanghai under the placeholder name differs from the
    // real Shanghai, so choosing it counts as a change.
    if (shown && equals(CitySchema, shown, city)) return false;
    this.decide();
    // Must follow `decide`, which clears the mark.
    this.isChosenByHand = true;
    storeCity(chosenCityKey, city);
    this.showCity(city);
    return true;
  }

  /** Returns false after a refusal: the user then chooses a city from the list. */
  private async askForPosition(shown: City): Promise<boolean> {
    const { allGranted } = await requestAppPermissions(['location']);
    if (!allGranted) return false;
    this.showCity(renameCity(shown, locatingName));
    await this.loadCurrentCity();
    return true;
  }

  private async locate(): Promise<City | undefined> {
    const city = await findCityByLocation(await locationProvider.getCachedCurrentLocation());
    // A search without a result leaves the stored city as it is, for the next start to use.
    if (city) storeCity(lastCityKey, city);
    return city;
  }

  /**
   * Shows the city, or the default one. `displayName` replaces only its name. Without the configuration it shows a
   * failure: the city would have no tags.
   */
  private showCityOrDefault(
    config: OperationalConfig | undefined,
    { city, displayName }: { city?: City | undefined; displayName?: string },
  ): void {
    // Without a configuration this is undefined even for a known city. With one, it is undefined
    // only if there is neither a city nor a default.
    const shown = config && (city ?? selectDefaultCity(config));
    if (shown) {
      this.showCity(displayName ? renameCity(shown, displayName) : shown);
      return;
    }
    const failure = config
      ? { code: ErrorCode.noSuitableCity, message: '没有找到合适的城市' }
      : { code: ErrorCode.network, message: '' };
    this.state.currentCity.setValue(newFailedViewState(failure));
  }

  private showCity(city: City): void {
    this.state.currentCity.setValue(newSuccessViewState(city));
    // Reads the city back from `currentCity`, so the value must be set first.
    this.updateCityTags();
    void this.followConfig();
  }

  private updateCityTags(): void {
    const config = cachedOperationalConfig();
    const { data: city } = this.state.currentCity.getValue();
    if (!config || !city) return;
    const tags = selectCityTags(city, config);
    const shown = this.state.cityTags.getValue();
    // Compares by identity, as the tags are the configuration's own objects. Showing the same city
    // again thus doesn't notify the listeners of the tags.
    const isSame = tags.length === shown.length && tags.every((tag, index) => tag === shown[index]);
    if (!isSame) this.state.cityTags.setValue(tags);
  }

  private async followConfig(): Promise<void> {
    // `showCity` calls this each time, but one loop is enough: it updates the tags of whichever
    // city is shown then.
    if (this.isFollowingConfig) return;
    this.isFollowingConfig = true;
    for await (const _ of watchOperationalConfig()) this.updateCityTags();
    this.isFollowingConfig = false;
  }

  /**
   * Begins a new decision, and the returned function tells whether it is still the newest.
   */
  private decide(): () => boolean {
    this.isChosenByHand = false;
    return this.decisions.begin();
  }
}

function renameCity(city: City, name: string): City {
  // The city may be an object of the configuration itself, so renaming it in place would change
  // the name in the city list too.
  const renamed = clone(CitySchema, city);
  renamed.name = name;
  return renamed;
}

function pause(ms: number): Promise<undefined> {
  return new Promise((resolve) => setTimeout(() => resolve(undefined), ms));
}

function storeCity(key: string, city: City): void {
  void appKeyValueCache.putKeyValue(key, messageToProtoJson(CitySchema, city));
}

async function readCity(key: string): Promise<City | undefined> {
  const json = await appKeyValueCache.readKeyValueString(key);
  const city = messageFromProtoJson(CitySchema, json);
  // A stored message without an id doesn't identify a city and counts as nothing stored.
  return city?.id ? city : undefined;
}
