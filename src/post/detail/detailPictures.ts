import { type MediaItem, mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { readThumbnail } from '#/widgets/campaign/thumbnails';

export interface DetailPicture {
  id: string;
  item: MediaItem;
  thumbnail: string;
  /** Width divided by height; undefined where the backend doesn't know it. */
  ratio: number | undefined;
}

/** The pictures and videos after the cover. One without a thumbnail can't be shown and is left out. */
export function listDetailPictures(media: readonly ObjectInfo[]): DetailPicture[] {
  return media.slice(1).flatMap((info) => {
    const { choice, id, url } = info;
    const thumbnail = readThumbnail(info);
    if (!thumbnail || choice.case === 'audioInfo' || !choice.value) return [];
    const { widthPx, heightPx } = choice.value;
    const ratio = widthPx > 0 && heightPx > 0 ? widthPx / heightPx : undefined;
    const item = { ...mediaItemFromObjectInfo(info), remoteThumbUrl: thumbnail };
    return [{ id: id || url, item, thumbnail, ratio }];
  });
}
