import { useEffect, useRef, useState } from 'react';
import { usePageVisibility } from '#/navigation/pageHooks';
import { LoadingView } from '../stateViews/LoadingView';
import styles from './mediaTiles.module.css';
import { PlayBadge } from './PlayBadge';

interface VideoTileProps {
  /** A web address or the address of a local file. */
  src: string;
  width: number | string;
  height: number | string;
  /** Shown instead of the first frame until the video plays. */
  poster?: string;
}

/** A single video that plays in its place on the page. A tap plays or pauses it. */
export function VideoTile({ src, width, height, poster }: VideoTileProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [status, setStatus] = useState<'loading' | 'paused' | 'playing' | 'failed'>('loading');

  const isPageVisible = usePageVisibility();

  useEffect(() => {
    if (!isPageVisible) video.current?.pause();
  }, [isPageVisible]);

  function toggle() {
    const { current } = video;
    if (status === 'failed') {
      setStatus('loading');
      current?.load();
    } else if (status === 'playing') current?.pause();
    // If the browser refuses to play, the video stays paused and the tile shows that.
    else current?.play().catch(() => {});
  }

  return (
    <button
      type="button"
      className={styles.videoTile}
      style={{ width, height }}
      aria-label={status === 'playing' ? '暂停' : '播放'}
      onClick={toggle}
    >
      {/* biome-ignore lint/a11y/useMediaCaption: people's own clips have no captions */}
      <video
        ref={video}
        src={src}
        poster={poster}
        playsInline
        preload="metadata"
        onLoadedMetadata={() => setStatus('paused')}
        onPlay={() => setStatus('playing')}
        onPause={() => setStatus('paused')}
        onError={() => setStatus('failed')}
      />
      {status === 'loading' && <LoadingView />}
      {status === 'paused' && (
        <span className={styles.veil} data-dark>
          <PlayBadge size={64} />
        </span>
      )}
      {status === 'failed' && (
        <span className={styles.veil} data-dark>
          没有加载出来，点击重试
        </span>
      )}
    </button>
  );
}
