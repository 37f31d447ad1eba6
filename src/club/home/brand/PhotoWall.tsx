import { useRef } from 'react';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { previewOf, readCrop } from '#/widgets/media/thumbnails';
import { useIsVisible } from '#/widgets/viewModel/useIsVisible';
import { arrangeWall } from './arrangeWall';
import styles from './photoWall.module.css';

interface PhotoWallProps {
  photos: readonly ObjectInfo[];
  onOpen: () => unknown;
}

/** The newest photos of a brand in a moving grid. The animation stops while it isn't visible. */
export function PhotoWall({ photos, onOpen }: PhotoWallProps) {
  const wall = useRef<HTMLButtonElement>(null);
  const isSeen = useIsVisible(wall);
  return (
    <button
      ref={wall}
      type="button"
      className={styles.wall}
      aria-label="品牌瞬间"
      data-seen={isSeen || undefined}
      onClick={onOpen}
    >
      <span className={styles.photos}>
        {arrangeWall(photos).map((photo, place) => (
          <AppImage
            // biome-ignore lint/suspicious/noArrayIndexKey: the wall may repeat a photo
            key={place}
            className={styles.photo}
            shownWidth={115}
            src={previewOf(photo)}
            crop={readCrop(photo, 1)}
          />
        ))}
      </span>
    </button>
  );
}
