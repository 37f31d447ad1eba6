/*
 * Shows a web page in a sandboxed frame without registering any bridge handlers. The view model
 * delivers the address, gets the frame through `holdFrame`, learns of its `load` event through
 * `handleFrameLoad`, and controls the loading view.
 */
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { LoadingView } from '#/widgets/stateViews/LoadingView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { WebPageSource, WebPageTitleArgs } from '../routes';
import { ForeignPage } from './ForeignPage';
import { WebPageViewModel, webPageRights } from './WebPageViewModel';
import styles from './webPages.module.css';

/** A web page to read. It can't call functions of the app. */
export default function WebPage({ args }: PageProps<WebPageTitleArgs & WebPageSource>) {
  const { title, url, isFromOutside } = args;
  const model = usePageViewModel(() => new WebPageViewModel(url, isFromOutside));
  // `allow-same-origin` would give a page from the app's own server access to the app.
  const isSameOrigin = new URL(url).origin === location.origin;
  // The frame takes `address` from the model rather than `url`, since the model changes http to
  // https for foreign pages. The loading view is shown beside the frame, not instead of it:
  // without a mounted frame there would be no `load` event to end the loading.
  const content = (
    <div className={styles.card}>
      <ViewModelHost model={model} loading={null}>
        {(address) => (
          <iframe
            ref={model.holdFrame}
            className={styles.frame}
            title={title}
            src={address}
            sandbox={isSameOrigin ? webPageRights : `${webPageRights} allow-same-origin`}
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
  );
  // While consent is pending, `ForeignPage` doesn't render `content`, so nothing is loaded.
  if (model.isForeign) return <ForeignPage model={model}>{content}</ForeignPage>;
  return (
    <Page className={styles.page} title={title}>
      {content}
    </Page>
  );
}
