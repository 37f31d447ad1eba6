/*
 * Shows the pictures that `listDetailPictures` picks from the media in a titled card, or nothing
 * when it picks none. A tap opens the viewer with all of them. A picture without a ratio gets a
 * box of 16:9.
 */
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { PlayBadge } from '#/widgets/media/PlayBadge';
import { listDetailPictures } from './detailPictures';
import styles from './postDetail.module.css';
import { SectionCard } from './SectionCard';

export function DetailPictures({ media }: { media: readonly ObjectInfo[] }) {
  const pictures = listDetailPictures(media);
  if (pictures.length === 0) return null;
  // Made from `pictures`, not from `media`: the `index` given to the viewer counts in this list.
  const items = pictures.map(({ item }) => item);
  return (
    <SectionCard title="详情图片">
      {pictures.map(({ id, thumbnail, ratio = 16 / 9, item }, index) => (
        <button
          key={id}
          type="button"
          className={styles.picture}
          style={{ aspectRatio: ratio }}
          aria-label={`查看详情图片${index + 1}`}
          onClick={({ currentTarget }) => openMediaViewer(items, index, currentTarget)}
        >
          <AppImage className={styles.fill} src={thumbnail} />
          {item.type === 'video' && <PlayBadge size={64} />}
        </button>
      ))}
    </SectionCard>
  );
}
