/*
 * Lets the user pick or capture media, turns each file into message content and passes it to
 * `send`. Every file is checked on its own, so one that can't be used leads to a toast while the
 * others go on. Pictures and videos differ in how they are grouped and in what is read from them
 * beforehand.
 */
import { describeRpcError } from '#/data/viewState';
import type { OutgoingContent } from '#/platform/chat/chatTypes';
import { getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import type { MediaItem, MediaItemType } from '#/platform/media/mediaItem';
import { createVideoThumbnail, readVideoInfo } from '#/platform/media/videos';
import { showTextToast } from '#/widgets/toast/toasts';
import { type MediaPickKind, type MediaPickSource, pickMedia } from '#/widgets/upload/pickMedia';
import { readPictureSize, refuseVideo, UnreadableMediaError } from '#/widgets/upload/uploadMedia';
import type { SendMessage } from '../sendMessage';

const maxFiles = 9;
/**
 * The checks use `>=`, so a file of exactly 104857600 bytes is already refused.
 */
const sizeLimit = 100 * 1024 * 1024;
/** Longer videos are sent with this length. */
const maxSeconds = 30;
const snapshotSide = 512;

export const pickAndSendChatImages = (send: SendMessage) =>
  pickAndSend(send, 'gallery', maxFiles, 'image');

export const pickAndSendChatVideos = (send: SendMessage) =>
  pickAndSend(send, 'gallery', maxFiles, 'video');

export const captureAndSendChatMedia = (send: SendMessage) =>
  pickAndSend(send, 'camera', 1, 'imageAndVideo');

/**
 * Sends files in the chosen order, and skips those that can't be sent. Pictures are stored together before they are
 * compressed, so that closing the app loses none. Videos are prepared one after the other.
 */
async function pickAndSend(
  send: SendMessage,
  source: MediaPickSource,
  count: number,
  kind: MediaPickKind,
): Promise<void> {
  const items = await pickMedia(source, count, kind);
  const hasOnlyPictures = items.every(({ type }) => type === 'image');
  // Three pictures form one group and one `send` call. Two pictures and a video form three groups,
  // handled in turn. An empty pick gives one empty group, for which nothing is sent.
  for (const group of hasOnlyPictures ? [items] : items.map((item) => [item])) {
    // `prepareOrTell` catches failures itself, so one bad file does not reject the whole group,
    // and the results keep the chosen order.
    const contents = await Promise.all(group.map(prepareOrTell));
    const ready = contents.filter((content) => content !== undefined);
    if (ready.length > 0) await send(...ready);
    for (const { localUri } of group) releaseLocalFile(localUri);
  }
}

async function prepareOrTell({ type, localUri }: MediaItem): Promise<OutgoingContent | undefined> {
  try {
    // The `await` is needed here: without it a rejection would pass by the `catch`.
    return await prepareChatMedia(type, getLocalFile(localUri));
  } catch (error) {
    console.debug('not sent:', error);
    showTextToast(describeRpcError(error));
    return undefined;
  }
}

async function prepareChatMedia(type: MediaItemType, file: File): Promise<OutgoingContent> {
  if (type === 'image') {
    if (file.size >= sizeLimit) throw new UnreadableMediaError('图片文件不能超过100M');
    // Compressed later, when it is already stored.
    return { kind: 'image', file, ...(await readPictureSize(file)) };
  }
  if (type === 'video') {
    if (file.size >= sizeLimit) throw new UnreadableMediaError('视频文件不能超过100M');
    const { duration, width, height } = await readVideoInfo(file).catch(refuseVideo);
    // Runs after the video info was read, so an unreadable file is refused before a thumbnail is
    // tried.
    const snapshot = await createVideoThumbnail(file, snapshotSide).catch(refuseVideo);
    if (!snapshot) throw new UnreadableMediaError('这个视频没有画面，请换一个');
    // Whole seconds, rounded down: 12.9 becomes 12, and 45.7 becomes 30.
    const seconds = Math.min(maxSeconds, Math.floor(duration));
    return { kind: 'video', file, snapshot, seconds, width, height };
  }
  throw new UnreadableMediaError('不支持的文件格式');
}
