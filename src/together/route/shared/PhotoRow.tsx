import { mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { previewOf, readCrop } from '#/widgets/media/thumbnails';
import styles from './photoRow.module.css';

interface PhotoRowProps {
  photos: readonly ObjectInfo[];
  /** So many share the width. */
  columns: number;
  /** Whether those that don't fit are reached by a swipe; otherwise the last one counts them. */
  scrolls?: boolean;
}

/** The first photos side by side; a tap shows all of them in full screen. */
export function PhotoRow({ photos, columns, scrolls }: PhotoRowProps) {
  if (photos.length === 0) return null;
  const shown = scrolls ? photos : photos.slice(0, columns);
  const hiddenCount = photos.length - shown.length;
  return (
    <div className={styles.row} style={{ '--columns': columns }}>
      {shown.map((photo, index) => (
        <button
          key={photo.id || photo.url}
          type="button"
          className={styles.photo}
          aria-label={`第${index + 1}张照片`}
          onClick={({ currentTarget }) =>
            openMediaViewer(photos.map(mediaItemFromObjectInfo), index, currentTarget)
          }
        >
          <AppImage
            className={styles.picture}
            src={previewOf(photo)}
            shownWidth={100}
            crop={readCrop(photo, 1)}
          />
          {hiddenCount > 0 && index === shown.length - 1 && (
            <span className={styles.more}>+{hiddenCount}</span>
          )}
        </button>
      ))}
    </div>
  );
}
