/*
 * Supplies the city page with the arranged cities and, independently, with the city of the user's
 * position. The search starts along with the page and reports through `notify`, so a slow position
 * doesn't hold up the list.
 */
import { ApiCallError, ErrorCode } from '#/data/errors';
import { locationProvider } from '#/platform/location/locationProvider';
import type { City } from '#/services/cityAndTags';
import { ensureOperationalConfig } from '#/services/operationalConfig';
import { requestAppPermissions } from '#/widgets/permission/appPermissions';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { type ArrangedCities, arrangeCities } from './cities';
import { findCityByLocation } from './shared/cityByLocation';

export class CityPageViewModel extends PagedListViewModel<ArrangedCities> {
  /** The city of the user's position. Undefined while it isn't known. */
  locationCity: City | undefined;
  isLocating = false;

  override onStart(): void {
    super.onStart();
    void this.locate();
  }

  /**
   * Asks for the permission first, which the search at the start doesn't do. The page may be
   * closed during the search, hence no toast once the model is disposed.
   */
  readonly relocate = async (): Promise<void> => {
    const { allGranted } = await requestAppPermissions(['location']);
    if (!allGranted) return;
    await this.locate();
    if (!this.locationCity && !this.isDisposed) {
      showTextToast('没有找到所在的城市，请检查位置服务和网络');
    }
  };

  protected async load(): Promise<ArrangedCities> {
    const config = await ensureOperationalConfig();
    // `arrangeCities` needs a configuration, so a missing one becomes a failed load with the
    // network code.
    if (!config) throw new ApiCallError(0, {}, ErrorCode.network, '');
    return arrangeCities(config);
  }

  private async locate(): Promise<void> {
    // A second call during a search does nothing.
    if (this.isLocating) return;
    this.isLocating = true;
    this.notify();
    this.locationCity = await findCityByLocation(await locationProvider.getCurrentLocation());
    this.isLocating = false;
    this.notify();
  }
}
