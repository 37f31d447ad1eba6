/*
 * Shows the image widget in several shapes and fits, and in its two cases without a picture: no
 * source at all, and a source that can't be loaded.
 */
import placeholderUrl from '#/widgets/assets/image_placeholder.svg';
import { AppImage } from '#/widgets/image/AppImage';
import styles from './gallery.module.css';
import { pictures } from './samples';

/**
 * The path /no/such/picture.jpg must stay unserved, or the failure examples would show a picture.
 * They differ in having an alternative text or a placeholder. The tall picture sits in a square
 * box to make contain visible.
 */
export const examples = {
  'AppImage: faces and covers': (
    <div className={styles.row}>
      <AppImage src={pictures.face} width={40} height={40} radius="circle" />
      <AppImage src={pictures.face} width={72} height={72} radius={12} />
      <AppImage src={pictures.wide} width={160} height={90} radius={8} alt="山" />
    </div>
  ),
  'AppImage, contained in its box': (
    <AppImage src={pictures.tall} width={120} height={120} fit="contain" />
  ),
  'AppImage, without a source, and one that fails': (
    <div className={styles.row}>
      <AppImage src={undefined} width={72} height={72} radius={12} />
      <AppImage src="/no/such/picture.jpg" width={72} height={72} radius={12} alt="封面" />
      <AppImage
        src="/no/such/picture.jpg"
        width={72}
        height={72}
        radius={12}
        placeholder={placeholderUrl}
      />
    </div>
  ),
};
