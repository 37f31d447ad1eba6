/*
 * Shows the home tab from the operational config: a row of banners that open web pages, and a list
 * of activities. The view model loads the config once, then follows its changes, and each new
 * config replaces the success state. ViewModelHost passes the data on to the component that draws
 * both lists.
 */
import { AppException } from '#/data/errors';
import type { OperationalConfig } from '#/proto/gen/peltra/config_pb';
import {
  ensureOperationalConfig,
  selectBanners,
  watchOperationalConfig,
} from '#/services/operationalConfig';
import { Page } from '#/widgets/controls/Page';
import { AppImage } from '#/widgets/image/AppImage';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import styles from './homeTab.module.css';
import { openInteractionWebPage } from './routes';

class HomeTabViewModel extends PagedListViewModel<OperationalConfig> {
  override async onStart(): Promise<void> {
    // The first load is awaited before the loop starts, so its result can't overwrite a newer
    // config from the watch. The loop keeps this method pending for as long as the watch runs.
    await this.reloadViewState();
    for await (const config of watchOperationalConfig()) this.setViewStateSuccess(config);
  }

  protected async load(): Promise<OperationalConfig> {
    const config = await ensureOperationalConfig();
    // A missing config becomes an error here, so that the views always receive a real one.
    if (!config) throw new AppException('');
    return config;
  }
}

export default function HomeTabPage() {
  const model = usePageViewModel(() => new HomeTabViewModel());
  return (
    <Page bar={<h1 className={styles.title}>Peltra，一起玩</h1>}>
      <ViewModelHost model={model}>{(config) => <Welcome config={config} />}</ViewModelHost>
    </Page>
  );
}

/**
 * Banners are selected for the time of rendering, so the passing of time alone doesn't change them
 * until the next render. Their labels count from one: index 0 is read out as 横幅 1.
 */
function Welcome({ config }: { config: OperationalConfig }) {
  // Tags without an icon are left out of the activities.
  const activities = config.postTags.filter(({ iconImageUrl }) => iconImageUrl);
  return (
    <>
      <ul className={styles.banners}>
        {selectBanners(config, Date.now()).map(({ img, index, targetUrl }) => (
          <li key={index}>
            <button
              type="button"
              aria-label={`横幅 ${index + 1}`}
              onClick={() => openInteractionWebPage({ pageUrl: targetUrl, showProgress: true })}
            >
              <AppImage className={styles.banner} src={img?.url} radius={12} />
            </button>
          </li>
        ))}
      </ul>
      <h2 className={styles.heading}>这里的人在玩</h2>
      <ul className={styles.activities}>
        {activities.map(({ id, name, description, iconImageUrl }) => (
          <li key={id} className={styles.activity}>
            <AppImage src={iconImageUrl} width={48} height={48} radius={12} />
            <h3>{name}</h3>
            <p>{description}</p>
          </li>
        ))}
      </ul>
    </>
  );
}
