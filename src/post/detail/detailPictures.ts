import { type MediaItem, mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { readRatio, readThumbnail } from '#/widgets/media/thumbnails';

export interface DetailPicture {
  id: string;
  item: MediaItem;
  thumbnail: string;
  /** Width divided by height; undefined where the backend doesn't know it. */
  ratio: number | undefined;
}

/** The pictures and videos after the cover, without those that have no thumbnail. */
export function listDetailPictures(media: readonly ObjectInfo[]): DetailPicture[] {
  return media.slice(1).flatMap((info) => {
    const thumbnail = readThumbnail(info);
    if (!thumbnail) return [];
    const item = { ...mediaItemFromObjectInfo(info), remoteThumbUrl: thumbnail };
    return [{ id: info.id || info.url, item, thumbnail, ratio: readRatio(info) }];
  });
}
