/*
 * Re-renders a component whenever the shared player's state changes; `getState` must return the
 * same object until then.
 */
import { useSyncExternalStore } from 'react';
import type { MediaPlayerState } from '#/platform/player/playerState';
import { sharedPlayer } from '#/platform/player/sharedPlayer';

export function useSharedPlayer(): MediaPlayerState {
  return useSyncExternalStore(sharedPlayer.subscribe, sharedPlayer.getState);
}
