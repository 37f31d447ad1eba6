/*
 * Maps the content of a chat message to the app's media item, and gets the playable address of a
 * voice message from that item. Missing media is undefined in the first step and an empty string
 * in the second.
 */
import type { ChatMessage, MessageContent } from '#/platform/chat/chatTypes';
import { getMediaDisplaySource, type MediaItem, newMediaItem } from '#/platform/media/mediaItem';

/** Undefined for a message without media. */
export function toMediaItem(content: MessageContent): MediaItem | undefined {
  switch (content.kind) {
    case 'image': {
      const { url: remoteUrl, localUri, width, height } = content;
      return newMediaItem('image', { remoteUrl, localUri, width, height });
    }
    case 'video':
      return newMediaItem('video', {
        remoteUrl: content.url,
        localUri: content.localUri,
        remoteThumbUrl: content.snapshotUrl,
        localThumbUri: content.localSnapshotUri,
        width: content.width,
        height: content.height,
        duration: content.seconds,
      });
    case 'audio':
      return newMediaItem('audio', { remoteUrl: content.url, localUri: content.localUri });
    default:
      return undefined;
  }
}

/** Empty for all but voice messages. */
export function getVoiceAddress({ content }: ChatMessage): string {
  // For other kinds this is `false`, so an image or a video gives an empty address although it has
  // a media item.
  const item = content.kind === 'audio' && toMediaItem(content);
  return item ? getMediaDisplaySource(item) : '';
}
