/*
 * Holds the observable city state and leaves the decisions to a `CityChooser` that is loaded on
 * demand. The chooser receives this object and writes its results into the three notifiers, so
 * listeners can subscribe before it is loaded.
 */
import { failedViewStateFromError, newLoadingViewState, type ViewState } from '#/data/viewState';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import type { City, CityAndTagsModel } from '#/services/cityAndTags';
import { ValueNotifier } from '#/services/notifier';
import type { CityChooser } from './cityChooser';

/**
 * Part of the start bundle, so keep it small. `CityChooser` is imported at first use, since the log-in page doesn't
 * need the messages of cities.
 */
export class StoredCityAndTags implements CityAndTagsModel {
  readonly currentCity = new ValueNotifier<ViewState<City>>(newLoadingViewState());
  readonly locatedCity = new ValueNotifier<City | undefined>(undefined);
  readonly cityTags = new ValueNotifier<readonly PostTagConfig_Item[]>([]);
  private chooser: CityChooser | undefined;

  async loadCurrentCity(): Promise<void> {
    try {
      await (await this.loadChooser()).loadCurrentCity();
    } catch (error) {
      this.currentCity.setValue(failedViewStateFromError(error));
    }
  }

  async pickCity(): Promise<boolean> {
    return (await this.loadChooser()).pickCity();
  }

  async recheckLocationPermission(): Promise<void> {
    await (await this.loadChooser()).recheckLocationPermission();
  }

  private async loadChooser(): Promise<CityChooser> {
    const { CityChooser } = await import('./cityChooser');
    // Assigned after the import without another `await` between, so simultaneous first calls end
    // up with the same chooser and its state.
    this.chooser ??= new CityChooser(this);
    return this.chooser;
  }
}
