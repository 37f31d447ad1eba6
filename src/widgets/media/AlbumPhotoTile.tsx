/*
 * Draws one photo of an album as a button, and a placeholder grid of twelve sourceless images that
 * share the photo's style. A tap hands over all photos the model has loaded so far, not just the
 * tapped one, so the viewer can swipe on to the neighbours.
 */
import { mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { AppImage } from '../image/AppImage';
import type { RowProps } from '../list/ItemList';
import type { CursorPagedViewModel } from '../viewModel/CursorPagedViewModel';
import styles from './albumPhotoTile.module.css';
import { openMediaViewer } from './openMediaViewer';
import { previewOf, readCrop } from './thumbnails';

/** A photo in a grid of three columns. A tap opens the album in full screen. */
export function AlbumPhotoTile({
  item,
  index,
  model,
}: RowProps<ObjectInfo, CursorPagedViewModel<ObjectInfo>>) {
  function open(thumbnail: Element) {
    const photos = model.viewState.data?.items ?? [];
    // The position is found by object identity, so the item must be the very object in the model's
    // list; an equal copy would give -1.
    openMediaViewer(photos.map(mediaItemFromObjectInfo), photos.indexOf(item), thumbnail);
  }

  return (
    <button
      type="button"
      className={styles.tile}
      aria-label={`第${index + 1}张照片`}
      onClick={({ currentTarget }) => open(currentTarget)}
    >
      <AppImage
        className={styles.photo}
        shownWidth={106}
        src={previewOf(item)}
        crop={readCrop(item, 1)}
      />
    </button>
  );
}

/** The content of an album's `Skeleton`. */
export function AlbumPhotosSkeleton() {
  return (
    <div className={styles.skeleton}>
      {Array.from({ length: 12 }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
        <AppImage key={index} className={styles.photo} src={undefined} />
      ))}
    </div>
  );
}
