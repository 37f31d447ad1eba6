/*
 * Asks for a source, opens the picker with the room that the list has left, drops unsuitable
 * videos and hands the rest to the upload list. The room is worked out from media.entries before
 * the picker opens.
 */
import { getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import type { MediaItem } from '#/platform/media/mediaItem';
import { readVideoInfo } from '#/platform/media/videos';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import type { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { pickMedia } from '#/widgets/upload/pickMedia';

/**
 * Counts pictures and videos together.
 */
export const maxMedia = 7;
const maxVideos = 1;
const maxVideoSeconds = 30;

/** Lets the organiser pick pictures and a video, and starts their upload. */
export async function addCampaignMedia(media: MediaUploadListModel): Promise<void> {
  const option = await showActionSheet(['从相册选择', '拍照']);
  // Compares with undefined because the first option has index 0, which is falsy too.
  if (option === undefined) return;
  const videoCount = media.entries.filter(({ item }) => item.type === 'video').length;
  // With 5 entries, one of them a video, this asks for at most 2 more, pictures only.
  const items = await pickMedia(
    option === 0 ? 'gallery' : 'camera',
    maxMedia - media.entries.length,
    videoCount < maxVideos ? 'imageAndVideo' : 'image',
  );
  if (items.length === 0) return;
  const hasVideo = items.some(({ type }) => type === 'video');
  const accepting = acceptMedia(items, maxVideos - videoCount);
  media.addPickedMedia(hasVideo ? await showLoadingWhile('处理中', accepting) : await accepting);
}

/** Drops videos that are too long or too many, with a toast. */
async function acceptMedia(items: readonly MediaItem[], videoRoom: number): Promise<MediaItem[]> {
  const accepted: MediaItem[] = [];
  let videosLeft = videoRoom;
  for (const item of items) {
    const refusal = item.type === 'video' ? await findRefusal(item, videosLeft) : undefined;
    if (refusal) {
      // A refused item never reaches the upload list, so its local file is released here.
      releaseLocalFile(item.localUri);
      showTextToast(refusal);
      continue;
    }
    // Only accepted videos use up room: with room for one, a 45-second video is refused and a
    // 20-second one after it still gets in.
    if (item.type === 'video') videosLeft--;
    accepted.push(item);
  }
  return accepted;
}

async function findRefusal(video: MediaItem, videosLeft: number): Promise<string | undefined> {
  if (videosLeft < 1) return `最多只能添加${maxVideos}个视频`;
  // An unreadable video fails in the list, which shows the error.
  const { duration } = await readVideoInfo(getLocalFile(video.localUri)).catch(() => ({
    duration: 0,
  }));
  return duration >= maxVideoSeconds ? `视频时长不能超过${maxVideoSeconds}秒` : undefined;
}
