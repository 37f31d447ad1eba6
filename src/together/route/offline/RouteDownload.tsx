/*
 * Offers the button that downloads a route and the banner that shows the progress. Both look up
 * the route's id in the same shared progress, so a download started with the button also brings up
 * the banner, without props between them.
 */
import { CircleCheck, Download, X } from 'lucide-react';
import { useState } from 'react';
import styles from './routeDownload.module.css';
import { startRouteDownload, useDownloadProgress, useIsRouteDownloaded } from './routeDownloads';

/** Downloads the route. A downloaded route is updated. */
export function RouteDownloadButton({ routeId }: { routeId: string }) {
  const isDownloaded = useIsRouteDownloaded(routeId);
  // A progress of 0 counts as running. The button stays enabled meanwhile, because
  // startRouteDownload ignores a route that is in progress.
  const isRunning = useDownloadProgress(routeId) !== undefined;
  return (
    <button
      type="button"
      className={styles.button}
      aria-label={isDownloaded ? '已下载，重新下载' : '下载路线'}
      aria-busy={isRunning}
      data-downloaded={isDownloaded}
      onClick={() => startRouteDownload(routeId)}
    >
      {isDownloaded ? <CircleCheck size={22} /> : <Download size={22} />}
    </button>
  );
}

/** Shows the progress while the route is downloaded. */
export function RouteDownloadBanner({ routeId }: { routeId: string }) {
  const percent = useDownloadProgress(routeId);
  // The end of a download unmounts the banner and with it the closed state, so the next download
  // shows a banner again.
  return percent === undefined ? null : <ProgressBanner percent={percent} />;
}

/**
 * At 0 the text says that the download is being prepared; at 5 it reads "下载中 5.0%".
 */
export function ProgressBanner({ percent }: { percent: number }) {
  // Closing hides the banner only. The download goes on.
  const [isClosed, setIsClosed] = useState(false);
  if (isClosed) return null;
  return (
    <div className={styles.banner} style={{ '--progress': `${percent}%` }}>
      <span
        className={styles.progress}
        role="progressbar"
        aria-label="下载路线"
        aria-valuenow={percent}
      >
        {percent > 0 ? `下载中 ${percent.toFixed(1)}%` : '准备下载'}
      </span>
      <span className={styles.notice}>户外线路状况随时可能变化，仅供参考</span>
      <button type="button" aria-label="收起" onClick={() => setIsClosed(true)}>
        <X size={16} />
      </button>
    </div>
  );
}
