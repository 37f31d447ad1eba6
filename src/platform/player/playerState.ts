export type MediaPlayerStatus =
  'idle' | 'ready' | 'buffering' | 'playing' | 'paused' | 'complete' | 'error';

export interface PlayerMediaSource {
  url: string;
  mediaType: 'video' | 'audio';
}

export interface MediaPlayerState {
  readonly source?: PlayerMediaSource;
  readonly status: MediaPlayerStatus;
  /** Seconds. */
  readonly position: number;
  /** Seconds; 0 while unknown. */
  readonly duration: number;
}

export const idlePlayerState: MediaPlayerState = { status: 'idle', position: 0, duration: 0 };

type Playback = Pick<
  HTMLMediaElement,
  'error' | 'ended' | 'paused' | 'readyState' | 'currentTime' | 'duration'
>;

const hasMetadata = 1;
const hasFutureData = 3;

export function readPlayerState(
  playback: Playback,
  source: PlayerMediaSource | undefined,
): MediaPlayerState {
  const duration = Number.isFinite(playback.duration) ? playback.duration : 0;
  return { source, status: readStatus(playback), position: playback.currentTime, duration };
}

function readStatus(playback: Playback): MediaPlayerStatus {
  const { error, ended, paused, readyState, currentTime, duration } = playback;
  if (error) return 'error';
  if (readyState < hasMetadata) return 'idle';
  if (ended && duration > 0) return 'complete';
  if (!paused) return readyState < hasFutureData ? 'buffering' : 'playing';
  return currentTime > 0 ? 'paused' : 'ready';
}
