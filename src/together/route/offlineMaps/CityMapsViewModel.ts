/*
 * Loads the downloaded city maps and deletes one of them after the user has confirmed.
 */
import { type KeptCity, listKeptCities, removeKeptCity } from '#/platform/map/keptCities';
import { nationwideMap } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** The cities whose maps are downloaded. The nationwide map isn't listed, since all of them need it. */
export class CityMapsViewModel extends PagedListViewModel<KeptCity[]> {
  protected async load() {
    const cities = await listKeptCities();
    // If only the nationwide map is stored, the result is an empty array.
    return cities.filter(({ cityCode }) => cityCode !== nationwideMap.cityCode);
  }

  async remove({ cityCode }: KeptCity): Promise<void> {
    const answer = await showConfirmDialog('删除离线地图', { message: '确认删除该城市的离线地图' });
    // Any answer but the confirming one ends here, without a reload.
    if (answer !== 'right') return;
    try {
      await removeKeptCity(cityCode);
    } catch (error) {
      console.debug('map not deleted:', error);
      showTextToast('没有删除成功，请重试');
    }
    // Also runs after a failed deletion, so the list is read again in either case.
    await this.refresh();
  }
}
