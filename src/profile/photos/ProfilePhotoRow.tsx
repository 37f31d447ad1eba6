/*
 * Shows the user's photos in a row, with the avatar first and a button to add more at the end. The
 * model owns the list after the start, so what is shown comes from `model.images` and follows each
 * saved change. The counter is capped: 23 stored photos would read 20/20.
 */
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { AppImage } from '#/widgets/image/AppImage';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import addUrl from '../assets/ic_add_photo.svg';
import { maxPhotos, ProfilePhotosModel } from './ProfilePhotosModel';
import styles from './profilePhotos.module.css';

/** Lets the user add, sort and delete their photos. `images` are the photos of the profile. */
export function ProfilePhotoRow({ images }: { images: readonly ObjectInfo[] }) {
  const model = usePageViewModel(() => new ProfilePhotosModel(images));
  const [addPhoto, isAdding] = useBusyAction(model.addPhoto);
  // `isAdding` spans picking, upload and save. `isSubmitting` also covers a new avatar or a
  // deletion, which don't run through `addPhoto`.
  useUnsavedGuard(isAdding, model.isSubmitting);
  // Of [a, b, c], a is the avatar and can't be tapped. b has index 0 in `others` and is labelled
  // as photo 2, hence `index + 2`. An empty list leaves `avatar` undefined, and only the add
  // button remains.
  const [avatar, ...others] = model.images;
  return (
    <section aria-label="个人照片">
      <h2 className={styles.header}>
        个人照片
        <span className={styles.count}>
          ({Math.min(model.images.length, maxPhotos)}/{maxPhotos})
        </span>
      </h2>
      <div className={styles.photos}>
        {avatar && (
          <div className={styles.avatar}>
            <AppImage src={avatar.url} alt="头像" width={48} height={48} radius={5} />
          </div>
        )}
        {others.map((photo, index) => (
          <button
            key={photo.id}
            type="button"
            aria-label={`第${index + 2}张照片`}
            onClick={() => model.editPhoto(photo)}
          >
            <AppImage src={photo.url} width={48} height={48} radius={5} />
          </button>
        ))}
        <button type="button" aria-label="添加照片" aria-busy={isAdding} onClick={addPhoto}>
          <img src={addUrl} width={48} height={48} alt="" />
        </button>
      </div>
    </section>
  );
}
