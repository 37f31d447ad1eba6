/*
 * Starts the item's video in the shared player when it appears or its address changes, and draws a
 * status or the controls from that player's state.
 */
import { useEffect } from 'react';
import { useAppLifecycle } from '#/navigation/appLifecycle';
import { getMediaDisplaySource, type MediaItem } from '#/platform/media/mediaItem';
import { sharedPlayer } from '#/platform/player/sharedPlayer';
import { MediaStatus } from './MediaStatus';
import { useSharedPlayer } from './useSharedPlayer';
import { VideoPlayerControls } from './VideoPlayerControls';

/** Plays the viewer's current video and shows the controls over it. */
export function ViewerVideo({ item }: { item: MediaItem }) {
  const url = getMediaDisplaySource(item);
  const player = useSharedPlayer();
  // The player may still hold another video. Its state is then ignored and counts as idle, which
  // shows the loading view.
  const isHeld = player.source?.url === url;
  const status = isHeld ? player.status : 'idle';

  useEffect(() => {
    playVideo(url);
    return () => {
      // Another video may have taken over the player by now, and it must not be paused.
      if (sharedPlayer.holds(url)) sharedPlayer.pause();
    };
  }, [url]);
  useAppLifecycle({ onAppPaused: sharedPlayer.pause });

  if (status === 'error') return <MediaStatus status="failed" onRetry={() => playVideo(url)} />;
  return (
    <>
      {(status === 'idle' || status === 'buffering') && <MediaStatus status="loading" />}
      {status !== 'idle' && <VideoPlayerControls player={player} />}
    </>
  );
}

function playVideo(url: string): void {
  sharedPlayer.setSource({ url, mediaType: 'video' });
  sharedPlayer.play();
}
