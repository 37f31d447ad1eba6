/*
 * Lists the cities whose maps are downloaded and offers to delete each of them. The model loads
 * the cities, ViewModelHost passes them to the render function, and a row's button leads back to
 * the model, which asks for confirmation first.
 */
import { showTogetherTab } from '#/together/recording/routes';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { CityMapRow } from './CityMapRow';
import { CityMapsViewModel } from './CityMapsViewModel';
import styles from './cityMaps.module.css';

export function CityMapList() {
  const model = usePageViewModel(() => new CityMapsViewModel());
  // The city code is the key of the row and also what remove deletes by.
  return (
    <ViewModelHost
      model={model}
      empty={
        <EmptyStateView
          title="还没有离线地图"
          message="走一条路线时，它经过的城市会自动存到这里"
          buttonText="去找路线"
          onAction={showTogetherTab}
        />
      }
    >
      {(cities) => (
        <ul className={styles.cities}>
          {cities.map((city) => (
            <CityMapRow key={city.cityCode} city={city} onDelete={() => model.remove(city)} />
          ))}
        </ul>
      )}
    </ViewModelHost>
  );
}
