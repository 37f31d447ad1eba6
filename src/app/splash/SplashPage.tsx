/*
 * Renders the splash page, whose state and timing live in `SplashViewModel`. The view reports back
 * when the ad's file has loaded, which enables the ad's button. A tap or an upward flick then
 * leads to `openAd`, and the skip button to `leave`, as does the end of the countdown.
 */
import { type PointerEvent, useEffect, useRef } from 'react';
import { homeTab, prepareHomeTab } from '#/feed/routes';
import { prefetchPages } from '#/navigation/pageLoader';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { mainRoute } from '../routes';
import { isVideoSplashAd } from './ads/splashAd';
import { SplashPicture } from './SplashPicture';
import { SplashViewModel } from './SplashViewModel';
import styles from './splash.module.css';

const flickSpeed = -1; // pixels per millisecond, upwards

/** Shows the launch picture or an ad while the main page is prepared. */
export default function SplashPage() {
  const model = usePageViewModel(() => new SplashViewModel());
  // A ref, since a press needs no new rendering.
  const pressed = useRef({ y: 0, time: 0 });

  useEffect(() => {
    prefetchPages(mainRoute, homeTab);
    prepareHomeTab().catch(() => {}); // the tab retries by itself
  }, []);

  function openWhenFlicked({ clientY, timeStamp }: PointerEvent) {
    const { y, time } = pressed.current;
    // From y = 600 to 400 in 100 ms is -2, which opens the ad; the same way in 400 ms is -0.5,
    // which doesn't. Without a visible ad, a flick just leaves the page. If the browser also sends
    // a click, the second `openAd` does nothing, because `leave` returns false.
    if ((clientY - y) / (timeStamp - time) < flickSpeed) model.openAd();
  }

  return (
    <main
      className={styles.splash}
      onPointerDown={({ clientY, timeStamp }) => {
        pressed.current = { y: clientY, time: timeStamp };
      }}
      onPointerUp={openWhenFlicked}
    >
      <SplashPicture />
      {model.ad && <SplashAdView model={model} />}
    </main>
  );
}

/** The launch picture stays visible until the ad has loaded, and also after a failure. */
function SplashAdView({ model }: { model: SplashViewModel }) {
  // `adUrl` is revoked when the model is disposed, so it must not be used outside this page.
  const { ad, adUrl, isAdShown, countdown } = model;
  return (
    <>
      <button
        type="button"
        className={styles.ad}
        aria-label="查看广告"
        disabled={!isAdShown}
        onClick={model.openAd}
      >
        {ad && isVideoSplashAd(ad) ? (
          <video src={adUrl} muted autoPlay playsInline onLoadedData={model.showAd} />
        ) : (
          <img src={adUrl} alt="" decoding="sync" onLoad={model.showAd} />
        )}
      </button>
      <div className={styles.shade} />
      <span className={styles.adLabel}>广告</span>
      <button type="button" className={styles.skip} onClick={model.leave}>
        跳过 {countdown}s
      </button>
    </>
  );
}
