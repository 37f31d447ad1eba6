import { Plus } from 'lucide-react';
import { PostMediaGrid } from '#/widgets/media/PostMediaGrid';
import type { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { pickMedia } from '#/widgets/upload/pickMedia';
import { useViewModel } from '#/widgets/viewModel/hooks';
import styles from './adding.module.css';

interface PhotoStripProps {
  photos: MediaUploadListModel;
  /** Two lines that invite the user to add photos. The first one stands beside the plus. */
  invitation: readonly [string, string];
}

const maxPhotos = 9;

/** Photos that the user adds to a route. */
export function PhotoStrip({ photos, invitation: [action, reason] }: PhotoStripProps) {
  const room = maxPhotos - useViewModel(photos).entries.length;
  const add = async () => photos.addPickedMedia(await pickMedia('gallery', room, 'image'));
  return (
    <PostMediaGrid
      model={photos}
      onAdd={room > 0 ? add : undefined}
      invitation={
        <span className={styles.invitation}>
          <span>
            <Plus size={12} aria-hidden />
            {action}
          </span>
          {reason}
        </span>
      }
    />
  );
}
