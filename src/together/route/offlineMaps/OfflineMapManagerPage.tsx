/*
 * Shows the list of downloaded city maps as a page of its own, below a tip about location sharing.
 */
import { Page } from '#/widgets/controls/Page';
import { CityMapList } from './CityMapList';
import styles from './cityMaps.module.css';

export default function OfflineMapManagerPage() {
  return (
    <Page title="离线地图">
      <p className={styles.tips}>
        TIPS：与其他用户共享位置时，您有可能会处于没有网络的环境中，为保证您的体验，我们会下载离线地图。
      </p>
      <CityMapList />
    </Page>
  );
}
