import { create } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import {
  ConfigType,
  GetConfigRequestSchema,
  type OperationalConfig,
} from '#/proto/gen/peltra/config_pb';
import { Page } from '#/widgets/controls/Page';
import { AppImage } from '#/widgets/image/AppImage';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import styles from './homeTab.module.css';

class HomeTabViewModel extends PagedListViewModel<OperationalConfig | undefined> {
  protected async load(): Promise<OperationalConfig | undefined> {
    const request = create(GetConfigRequestSchema, { configType: ConfigType.OPERATIONAL });
    const { choice } = await peltraClient().callGetConfig(request);
    return choice.case === 'operation' ? choice.value : undefined;
  }
}

export default function HomeTabPage() {
  const model = usePageViewModel(() => new HomeTabViewModel());
  return (
    <Page bar={<h1 className={styles.title}>Peltra，一起玩</h1>}>
      <ViewModelHost model={model}>
        {(config) => (config ? <Welcome config={config} /> : <EmptyStateView />)}
      </ViewModelHost>
    </Page>
  );
}

function Welcome({ config }: { config: OperationalConfig }) {
  const activities = config.postTags.filter(({ iconImageUrl }) => iconImageUrl);
  return (
    <>
      <ul className={styles.banners}>
        {config.bannerItems.map(({ img, index }) => (
          <li key={index}>
            <AppImage className={styles.banner} src={img?.url} radius={12} />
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
