import { navigation } from '#/navigation/navigator';
import type { MediaItem } from '#/platform/media/mediaItem';

export interface MediaViewerArgs {
  items: readonly MediaItem[];
  /** The item shown first. */
  index: number;
  thumbnail?: Element;
}

/**
 * Shows pictures and videos in full screen. The first one grows out of the tapped thumbnail. On closing, the current
 * one shrinks back to its thumbnail on the page beneath.
 */
export function openMediaViewer(
  items: readonly MediaItem[],
  index: number,
  thumbnail?: Element,
): void {
  const args: MediaViewerArgs = { items, index, thumbnail };
  if (items.length > 0) navigation.pushLocation('/media_viewer', args);
}
