/*
 * Draws the play mark, the play button and the seek bar from the player state it is given. It
 * keeps no state itself: input goes straight to the shared player, and the display follows with
 * the next state passed in.
 */
import { Pause, Play } from 'lucide-react';
import type { MediaPlayerState } from '#/platform/player/playerState';
import { sharedPlayer } from '#/platform/player/sharedPlayer';
import { formatPlayTime } from './formatPlayTime';
import styles from './mediaViewer.module.css';

export function VideoPlayerControls({ player }: { player: MediaPlayerState }) {
  // The seek bar works in fractions: position 30 of 120 shows as 0.25, and dragging it to 0.5
  // seeks to 60. While the duration is 0 the fraction is 0, which avoids a division by zero.
  const { status, position, duration } = player;
  // Buffering counts as playing, so the button then offers to pause.
  const isPlaying = status === 'playing' || status === 'buffering';
  const Icon = isPlaying ? Pause : Play;
  return (
    <>
      {/* Not a button: a tap anywhere on the video plays it. */}
      {!isPlaying && <Play className={styles.play} aria-hidden />}
      <div className={styles.controls}>
        <button
          type="button"
          aria-label={isPlaying ? '暂停' : '播放'}
          onClick={() => sharedPlayer.toggle()}
        >
          <Icon key={String(isPlaying)} size={24} fill="currentColor" strokeWidth={1} />
        </button>
        <span>{formatPlayTime(position)}</span>
        <input
          type="range"
          aria-label="播放进度"
          aria-valuetext={formatPlayTime(position)}
          max={1}
          step="any"
          value={duration > 0 ? position / duration : 0}
          style={{ '--played': duration > 0 ? position / duration : 0 }}
          onChange={({ target }) => sharedPlayer.seek(duration * target.valueAsNumber)}
        />
        <span>{formatPlayTime(duration)}</span>
      </div>
    </>
  );
}
