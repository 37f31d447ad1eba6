import { newMediaItem } from '#/platform/media/mediaItem';
import { AppImage } from '#/widgets/image/AppImage';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import clipUrl from './assets/clip.webm';
import styles from './gallery.module.css';
import { pictures } from './samples';

const clip = new URL(clipUrl, location.href).href;

const album = [
  newMediaItem('image', { remoteUrl: pictures.wide, remoteThumbUrl: pictures.wide }),
  newMediaItem('image', { remoteUrl: pictures.tall, remoteThumbUrl: pictures.tall }),
  newMediaItem('video', { remoteUrl: clip, remoteThumbUrl: pictures.wide }),
  newMediaItem('image', { remoteUrl: pictures.face, remoteThumbUrl: pictures.face }),
  newMediaItem('image', { remoteUrl: `${location.origin}/no/such/picture.jpg` }),
  newMediaItem('video', { remoteUrl: `${location.origin}/no/such/video.mp4` }),
];

function Album() {
  return (
    <div className={styles.row}>
      {album.map((item, index) => (
        <button
          key={item.remoteUrl}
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

export const examples = {
  'openMediaViewer: pictures and videos, the last two are missing': <Album />,
};
