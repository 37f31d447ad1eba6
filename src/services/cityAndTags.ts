import type { ViewState } from '#/data/viewState';
import type { OperationalConfig_City, PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import { serviceKey } from './locator';
import type { ValueNotifier } from './notifier';

export type City = OperationalConfig_City;

/** Stands for the city's name until the app may know where the person is. */
export const unlocatedCityName = '点此获取位置';

/** The city that the app shows, and what people do there. */
export interface CityAndTagsModel {
  /** Its division's `code` is what the backend is asked for. Fails only when no city is set up. */
  readonly currentCity: ValueNotifier<ViewState<City>>;
  /** Where the person is, or was when the app last knew. The city shown may be another. */
  readonly locatedCity: ValueNotifier<City | undefined>;
  /** Of the city shown, in the order of their tabs; they change in the same turn as the city. */
  readonly cityTags: ValueNotifier<readonly PostTagConfig_Item[]>;

  /** The city of the last time at once, then that of the position. Asks the person for nothing. */
  loadCurrentCity(): Promise<void>;
  /**
   * For a tap on the city's name: asks for the position while the app doesn't have it, else lets the
   * person choose on the city page. True when the city has changed.
   */
  pickCity(): Promise<boolean>;
  /** For the return to the app: the person may have changed in the settings what it may know. */
  recheckLocationPermission(): Promise<void>;
}

export const CityAndTagsModel = serviceKey<CityAndTagsModel>('CityAndTagsModel');
