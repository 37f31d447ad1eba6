import { Page } from '#/widgets/controls/Page';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { CityMapRow } from './CityMapRow';
import { CityMapsViewModel } from './CityMapsViewModel';
import styles from './cityMaps.module.css';

export default function OfflineMapManagerPage() {
  const model = usePageViewModel(() => new CityMapsViewModel());
  return (
    <Page title="离线地图">
      <p className={styles.tips}>
        TIPS：与其他用户共享位置时，您有可能会处于没有网络的环境中，为保证您的体验，我们会将下载离线地图。
      </p>
      <ViewModelHost
        model={model}
        empty={
          <EmptyStateView
            title="还没有离线地图"
            message="走一条路线时，它经过的城市会自动存到这里"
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
    </Page>
  );
}
