/*
 * Shows the media widgets with pictures, a short clip and addresses that lead to nothing. One
 * album feeds both the viewer, which opens at the tapped item, and the upload grid, where a list
 * of states is laid over its items by position. The campaign gallery has its own protobuf
 * messages, because it takes those instead of media items.
 */
import { create } from '@bufbuild/protobuf';
import { useState } from 'react';
import { type MediaItem, newMediaItem } from '#/platform/media/mediaItem';
import { CampaignMediaGallery } from '#/post/detail/CampaignMediaGallery';
import { PriceTag } from '#/post/detail/PriceTag';
import { ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { CopyOnMultiTap } from '#/widgets/media/CopyOnMultiTap';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { PostMediaGrid } from '#/widgets/media/PostMediaGrid';
import { VideoTile } from '#/widgets/media/VideoTile';
import { type MediaUploadEntry, MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import clipUrl from './assets/clip.webm';
import styles from './gallery.module.css';
import { pictures } from './samples';

/**
 * Resolves the imported path against the page, which gives a full address whether the path is
 * relative or already complete.
 */
const clip = new URL(clipUrl, location.href).href;
const missing = `${location.origin}/pictures/none`;

/**
 * The same address serves as the picture and as its thumbnail.
 */
const picture = (remoteUrl: string) =>
  newMediaItem('image', { remoteUrl, remoteThumbUrl: remoteUrl });

/**
 * The order matters: `states` refers to the first five by position, and the missing ones come
 * last. Those two get no thumbnail address.
 */
const album: MediaItem[] = [
  picture(pictures.wide),
  picture(pictures.tall),
  newMediaItem('video', { remoteUrl: clip, remoteThumbUrl: pictures.wide }),
  picture(pictures.face),
  newMediaItem('image', { remoteUrl: missing }),
  newMediaItem('video', { remoteUrl: missing }),
];

/**
 * Hands over the whole album, the index and the tapped button. The last two items share an
 * address, so the key needs the type as well to stay unique. Labels count from one.
 */
function Album() {
  return (
    <div className={styles.row}>
      {album.map((item, index) => (
        <button
          key={`${item.type}${item.remoteUrl}`}
          type="button"
          aria-label={`第${index + 1}张`}
          onClick={({ currentTarget }) => openMediaViewer(album, index, currentTarget)}
        >
          <AppImage src={item.remoteThumbUrl} width={92} height={92} radius={4} />
        </button>
      ))}
    </div>
  );
}

/**
 * Each entry belongs to the album item at the same position. Those with only an item keep the
 * status that the model gave them. The two failures differ in whether a retry is possible.
 */
const states: Partial<MediaUploadEntry>[] = [
  { item: album[0] },
  { item: album[1], status: 'uploading', progress: 0.6 },
  { item: album[2] },
  { item: album[3], status: 'failed', failure: { text: '网络不稳定', canRetry: true } },
  {
    item: album[4],
    status: 'failed',
    failure: { text: '这张图片打不开，请换一张', canRetry: false },
  },
];

function Attachments() {
  // The function form builds the model once per mount. Made in the body of the component, it would
  // be replaced on each render and lose its changes.
  const [model] = useState(() => {
    const list = new MediaUploadListModel(
      'post',
      album.map((item) => ({ item, objectId: '' })),
    );
    // The album has seven items and `states` five, so the last two are cut off. The state is
    // spread over the entry, so fields it does not name, such as an upload's own ones, stay as the
    // model made them.
    list.entries = list.entries
      .slice(0, states.length)
      .map((entry, index) => ({ ...entry, ...states[index] }));
    return list;
  });
  // The grid asks for `onAdd`, but nothing can be added here.
  return <PostMediaGrid model={model} onAdd={() => {}} />;
}

/**
 * The sizes give three shapes: 1600 by 1200 is 4:3, 750 by 1000 is upright at 3:4, and 320 by 180
 * is 16:9. An image names its preview `thumbnailUrl`, a video `thumbnail`.
 */
const campaignMedia = [
  create(ObjectInfoSchema, {
    id: 'lake',
    url: pictures.wide,
    choice: {
      case: 'imageInfo',
      value: { widthPx: 1600, heightPx: 1200, thumbnailUrl: pictures.wide },
    },
  }),
  create(ObjectInfoSchema, {
    id: 'hills',
    url: pictures.tall,
    choice: {
      case: 'imageInfo',
      value: { widthPx: 750, heightPx: 1000, thumbnailUrl: pictures.tall },
    },
  }),
  create(ObjectInfoSchema, {
    id: 'clip',
    url: clip,
    choice: {
      case: 'videoInfo',
      value: { widthPx: 320, heightPx: 180, thumbnail: pictures.wide },
    },
  }),
];

/**
 * The price range has the same lower and upper end, so it stands for a single price. `slice(0, 1)`
 * leaves only the lake, and that gallery gets no price tag.
 */
export const examples = {
  'openMediaViewer: pictures and videos, the last two are missing': <Album />,
  'PostMediaGrid: uploaded, on its way, a video, failed, not to be read': <Attachments />,
  CampaignMediaGallery: (
    <div className={styles.wide}>
      <CampaignMediaGallery
        media={campaignMedia}
        priceTag={<PriceTag range={{ min: 12_800, max: 12_800 }} />}
      />
    </div>
  ),
  'CampaignMediaGallery, with one picture': (
    <div className={styles.wide}>
      <CampaignMediaGallery media={campaignMedia.slice(0, 1)} />
    </div>
  ),
  'VideoTile, and one that fails': (
    <div className={styles.row}>
      <VideoTile src={clip} width={150} height={100} />
      <VideoTile src={missing} width={150} height={100} />
    </div>
  ),
  CopyOnMultiTap: <CopyOnMultiTap text="活动编号 42">点六次复制活动编号</CopyOnMultiTap>,
};
