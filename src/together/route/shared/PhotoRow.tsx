import { mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { previewOf, readCrop } from '#/widgets/media/thumbnails';
import styles from './photoRow.module.css';

interface PhotoRowProps {
  photos: readonly ObjectInfo[];
  /** The number of photos that are visible side by side. */
  columns: number;
  /** If true, the row scrolls. Otherwise the last photo shows the number of hidden ones. */
  scrolls?: boolean;
}

/** The first photos in a row. A tap opens all of them in the viewer. */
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
