import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { previewOf, readCrop } from '#/widgets/media/thumbnails';
import styles from './album.module.css';
import type { ClubAlbumViewModel } from './ClubAlbumViewModel';

/** A photo in a grid of three columns; opens it in full screen, among those around it. */
export function AlbumPhotoTile({ item, index, model }: RowProps<ObjectInfo, ClubAlbumViewModel>) {
  return (
    <button
      type="button"
      className={styles.tile}
      aria-label={`第${index + 1}张照片`}
      onClick={({ currentTarget }) => model.openPhoto(item, currentTarget)}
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

/** For the `Skeleton` of an album. */
export function AlbumPhotosToCome() {
  return (
    <div className={styles.toCome}>
      {Array.from({ length: 12 }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
        <AppImage key={index} className={styles.photo} src={undefined} />
      ))}
    </div>
  );
}
