import { pickFiles } from '#/platform/media/filePicker';
import { addLocalFile } from '#/platform/media/localFiles';
import { type MediaItem, type MediaItemType, newMediaItem } from '#/platform/media/mediaItem';
import { showTextToast } from '../toast/toasts';

export type MediaPickSource = 'gallery' | 'camera';
export type MediaPickKind = 'image' | 'video' | 'imageAndVideo' | 'all';

const galleryTypes: Record<MediaPickKind, string> = {
  image: 'image/*',
  video: 'video/*',
  imageAndVideo: 'image/*,video/*',
  all: 'image/*,video/*,audio/*',
};

/**
 * Opens the file picker or the camera. Call it during a tap. Resolves with up to `maxCount` items, or with none if the
 * user cancels. The caller must release the files with `releaseLocalFile`.
 */
export async function pickMedia(
  source: MediaPickSource,
  maxCount: number,
  kind: MediaPickKind,
): Promise<MediaItem[]> {
  if (maxCount < 1) return [];
  const fromCamera = source === 'camera';
  const accept = fromCamera && kind === 'all' ? galleryTypes.imageAndVideo : galleryTypes[kind];
  const files = await pickFiles({ accept, fromCamera, multiple: !fromCamera && maxCount > 1 });
  if (files.length > maxCount) showTextToast(`本次最多添加${maxCount}个，多选的没有添加`);
  return files
    .slice(0, maxCount)
    .map((file) =>
      newMediaItem(typeOf(file), { localUri: addLocalFile(file), mimeType: file.type }),
    );
}

function typeOf(file: File): MediaItemType {
  const type = file.type.split('/')[0];
  return type === 'image' || type === 'video' || type === 'audio' ? type : 'other';
}
