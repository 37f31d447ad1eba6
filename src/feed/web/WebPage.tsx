import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { LoadingView } from '#/widgets/stateViews/LoadingView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { WebPageTitleArgs } from '../routes';
import { WebPageViewModel, webPageRights } from './WebPageViewModel';
import styles from './webPages.module.css';

/** A text to read. It has nothing to say to the app. */
export default function WebPage({ args: { title, url } }: PageProps<WebPageTitleArgs>) {
  const model = usePageViewModel(() => new WebPageViewModel(url));
  // A page from the app's own server would otherwise be free to reach into the app.
  const isOwn = new URL(url).origin === location.origin;
  return (
    <Page className={styles.page} title={title}>
      <div className={styles.card}>
        <ViewModelHost model={model} loading={null}>
          {(address) => (
            <iframe
              className={styles.frame}
              title={title}
              src={address}
              sandbox={isOwn ? webPageRights : `${webPageRights} allow-same-origin`}
              onLoad={model.handleFrameLoad}
            />
          )}
        </ViewModelHost>
        {model.isLoading && (
          <div className={styles.loading}>
            <LoadingView />
          </div>
        )}
      </div>
    </Page>
  );
}
