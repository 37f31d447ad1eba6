/*
 * Shows one paper photo as a button that picks a new one, and pairs two such tiles for an ID card.
 * The model supplies the picture and the upload state through showPhoto, and a tap leads to
 * pickPhoto once the source is known. The tile keeps no state, so progress and results appear when
 * the model notifies the page.
 */
import { Camera } from 'lucide-react';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import { LoadingView } from '#/widgets/stateViews/LoadingView';
import type { MediaPickSource } from '#/widgets/upload/pickMedia';
import emblemUrl from './assets/id_emblem.svg';
import portraitUrl from './assets/id_portrait.svg';
import type { MerchantPapersModel } from './MerchantPapersModel';
import styles from './merchantForm.module.css';
import type { PhotoName } from './papers';

/**
 * The licence has no sample picture, so its empty tile shows just the camera and caption. The
 * Record type makes the compiler demand an entry for each new photo name.
 */
const samples: Record<PhotoName, { caption: string; url?: string }> = {
  portrait: { caption: '上传身份证人像面', url: portraitUrl },
  emblem: { caption: '上传身份证国徽面', url: emblemUrl },
  license: { caption: '上传您的营业执照' },
};

interface MerchantPhotoTileProps {
  name: PhotoName;
  /**
   * Just these two methods are needed, so any object that has both can back a tile.
   */
  model: Pick<MerchantPapersModel, 'showPhoto' | 'pickPhoto'>;
  /** The user is asked when it is absent. */
  source?: MediaPickSource;
}

/** The photo of a paper, or an example before it is taken. */
export function MerchantPhotoTile({ name, model, source }: MerchantPhotoTileProps) {
  const { caption, url } = samples[name];
  // During an upload src is the local file, afterwards the stored preview. If the upload fails, it
  // falls back to the earlier preview, or to the sample when there was none.
  const { src, isUploading } = model.showPhoto(name);

  // Also works during an upload, when the button stays enabled: the model aborts the running
  // transfer for this name and starts the new one.
  async function pick() {
    const chosen = source ?? (await askForSource());
    // Don't await the upload: a new pick replaces it.
    if (chosen) void model.pickPhoto(name, chosen);
  }

  return (
    <button
      type="button"
      className={styles.tile}
      data-photo={name}
      data-empty={!src}
      aria-label={src ? `${caption}，已选择照片` : caption}
      aria-busy={isUploading}
      onClick={pick}
    >
      <span className={styles.picture}>
        {(src ?? url) && <img src={src ?? url} alt="" />}
        {isUploading ? (
          <span className={styles.veil} role="status">
            <LoadingView />
            上传中...
          </span>
        ) : (
          <span className={styles.camera}>
            <Camera size={18} aria-hidden />
          </span>
        )}
      </span>
      <span className={styles.caption}>{caption}</span>
    </button>
  );
}

async function askForSource(): Promise<MediaPickSource | undefined> {
  // The answer is an index into this list: 0 is the album, 1 the camera, and undefined means no
  // choice. Reordering the labels requires changing the mapping below.
  const option = await showActionSheet(['从相册选择', '拍照']);
  return option === undefined ? undefined : option === 1 ? 'camera' : 'gallery';
}

/** Both sides of an ID card. */
export function IdCardTiles(props: Omit<MerchantPhotoTileProps, 'name'>) {
  return (
    <div className={styles.tiles}>
      <MerchantPhotoTile name="portrait" {...props} />
      <MerchantPhotoTile name="emblem" {...props} />
    </div>
  );
}
