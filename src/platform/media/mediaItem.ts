import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { hasLocalFile } from './localFiles';

export type MediaItemType = 'other' | 'image' | 'video' | 'audio';

/** A picture, video or sound, whether picked, uploaded or sent by the backend. */
export interface MediaItem {
  readonly type: MediaItemType;
  readonly remoteUrl: string;
  readonly remoteThumbUrl: string;
  /** The object URL of a file that was picked on this phone, see `localFiles`. */
  readonly localUri: string;
  readonly localThumbUri: string;
  /** The URL of the full-size version. */
  readonly originUrl?: string;
  readonly width?: number;
  readonly height?: number;
  /** Seconds. */
  readonly duration?: number;
  readonly mimeType?: string;
}

export function newMediaItem(
  type: MediaItemType,
  fields: Partial<Omit<MediaItem, 'type'>>,
): MediaItem {
  return {
    type,
    remoteUrl: '',
    remoteThumbUrl: '',
    localUri: '',
    localThumbUri: '',
    ...fields,
  };
}

export function mediaItemFromObjectInfo({ url, choice }: ObjectInfo): MediaItem {
  if (choice.case !== 'videoInfo') return newMediaItem('image', { remoteUrl: url });
  return newMediaItem('video', { remoteUrl: url, remoteThumbUrl: choice.value.thumbnail });
}

/** The URL to show or play: the local file if the app still holds it, otherwise the uploaded one. */
export function getMediaDisplaySource({ localUri, remoteUrl }: MediaItem): string {
  return hasLocalFile(localUri) ? localUri : remoteUrl;
}

/** May be empty. */
export function getMediaDisplayThumb({ localThumbUri, remoteThumbUrl }: MediaItem): string {
  return hasLocalFile(localThumbUri) ? localThumbUri : remoteThumbUrl;
}
