import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { navigation } from '#/navigation/navigator';
import { useRoute } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { NavBackButton } from '#/widgets/controls/NavBackButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { WebPageArgs } from '../routes';
import { registerBridgeHandlers } from './bridge';
import { createBridgeHandlers } from './bridgeHandlers';
import { WebPageViewModel, webPageRights } from './WebPageViewModel';
import styles from './webPages.module.css';

/** A web page that fills the screen and talks with the app. */
export default function InteractionWebPage({ args }: PageProps<WebPageArgs>) {
  const { pageUrl, showProgress } = args;
  const model = usePageViewModel(() => new WebPageViewModel(pageUrl));
  return (
    <main className={styles.interaction} data-inset={!showProgress}>
      <ViewModelHost model={model} loading={null}>
        {(url) => <InteractionWebView url={url} onLoad={model.handleFrameLoad} />}
      </ViewModelHost>
      {showProgress && model.isLoading && <WebLoadingOverlay />}
      <div className={styles.back}>
        <NavBackButton />
      </div>
    </main>
  );
}

function InteractionWebView({ url, onLoad }: { url: string; onLoad: () => void }) {
  const frame = useRef<HTMLIFrameElement>(null);
  const page = useRoute();
  const close = useAnswer<boolean>();
  const exit = useEffectEvent(() => {
    // What lies above the web page isn't the web page's to close.
    if (navigation.getPages().at(-1)?.state === page) close(true);
  });

  useLayoutEffect(() => {
    if (frame.current) {
      return registerBridgeHandlers(
        frame.current,
        createBridgeHandlers(() => exit()),
      );
    }
  }, []);

  return (
    <iframe
      ref={frame}
      className={styles.frame}
      title="互动网页"
      src={url}
      // By its origin the app knows who is asking.
      sandbox={`${webPageRights} allow-same-origin`}
      onLoad={onLoad}
    />
  );
}

function WebLoadingOverlay() {
  return (
    <div className={styles.overlay} role="status" aria-label="加载中">
      <p>LOADING...</p>
      <div className={styles.progress} />
    </div>
  );
}
