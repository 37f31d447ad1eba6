import type { ViewState } from '#/data/viewState';
import type { OperationalConfig_City, PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import { serviceKey } from './locator';
import type { ValueNotifier } from './notifier';

export type City = OperationalConfig_City;

/** Shown in place of the city's name until the app has the permission for the position. */
export const unlocatedCityName = '点此获取位置';

/** The chosen city and its kinds of activity. */
export interface CityAndTagsModel {
  /** Calls to the backend use the `code` of its division. Fails only when the configuration has no city. */
  readonly currentCity: ValueNotifier<ViewState<City>>;
  /** The city of the last known position. It may differ from the chosen one. */
  readonly locatedCity: ValueNotifier<City | undefined>;
  /** The tags of the chosen city, in the order of their tabs. They change together with the city. */
  readonly cityTags: ValueNotifier<readonly PostTagConfig_Item[]>;

  /** Sets the last city at once, then the one of the position. Doesn't ask for a permission. */
  loadCurrentCity(): Promise<void>;
  /**
   * Handles a tap on the city's name: asks for the position if the app doesn't have it, otherwise opens the city page.
   * Returns true when the city has changed.
   */
  pickCity(): Promise<boolean>;
  /** Call when the app is in front again: the user may have changed the permission in the settings. */
  recheckLocationPermission(): Promise<void>;
}

export const CityAndTagsModel = serviceKey<CityAndTagsModel>('CityAndTagsModel');
