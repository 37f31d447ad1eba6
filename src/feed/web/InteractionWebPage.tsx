/*
 * Shows a web page in a sandboxed frame and connects that frame to the bridge. The view model
 * decides which URL the frame gets and when. `ViewModelHost` passes the URL to
 * `InteractionWebView`, whose layout effect hands the frame to the model and registers the bridge
 * handlers. A foreign page gets `ForeignPage` around the same content.
 */
import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { NavBackButton } from '#/widgets/controls/NavBackButton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { WebPageArgs, WebPageSource } from '../routes';
import { registerBridgeHandlers } from './bridge';
import { createBridgeHandlers } from './bridgeHandlers';
import { ForeignPage } from './ForeignPage';
import { WebPageViewModel, webPageRights } from './WebPageViewModel';
import styles from './webPages.module.css';

/** A web page that can call functions of the app. The product's own pages use the full screen. */
export default function InteractionWebPage({ args }: PageProps<WebPageArgs & WebPageSource>) {
  const { pageUrl, showProgress, isFromOutside } = args;
  const model = usePageViewModel(() => new WebPageViewModel(pageUrl, isFromOutside));
  const content = (
    <>
      <ViewModelHost model={model} loading={null}>
        {(url) => <InteractionWebView url={url} model={model} />}
      </ViewModelHost>
      {showProgress && model.isLoading && <WebLoadingOverlay />}
    </>
  );
  // `ForeignPage` leaves out its children until the user has agreed, so there is no frame before
  // that.
  if (model.isForeign) {
    return (
      <ForeignPage model={model}>
        <div className={styles.card}>{content}</div>
      </ForeignPage>
    );
  }
  return (
    <main className={styles.interaction} data-inset={!showProgress}>
      {content}
      <div className={styles.back}>
        <NavBackButton />
      </div>
    </main>
  );
}

function InteractionWebView({ url, model }: { url: string; model: WebPageViewModel }) {
  const frame = useRef<HTMLIFrameElement>(null);
  const close = useClosePage<boolean>();
  // Calls the latest `close` without being a dependency of the effect, so a new `close` doesn't
  // register the handlers again.
  const exit = useEffectEvent(() => close(true));

  // A layout effect runs as soon as the frame is in the document, before the browser paints. The
  // model needs the frame to tell its messages from those of other windows.
  useLayoutEffect(() => {
    model.holdFrame(frame.current);
    if (frame.current) {
      // React calls the returned function on unmount or for another model, which removes the
      // listener.
      return registerBridgeHandlers(
        frame.current,
        createBridgeHandlers(() => exit()),
      );
    }
  }, [model]);

  return (
    <iframe
      ref={frame}
      className={styles.frame}
      title="互动网页"
      src={url}
      // The app checks the origin of each call, which needs `allow-same-origin`.
      sandbox={`${webPageRights} allow-same-origin`}
      onLoad={model.handleFrameLoad}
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
