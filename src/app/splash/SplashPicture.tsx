import splashSvg from '../assets/splash.svg?raw';
import styles from './splash.module.css';

/** The picture of the launch screen. It is inline, so that no blank frame appears when it replaces that screen. */
export function SplashPicture() {
  return (
    <div
      className={styles.picture}
      role="img"
      aria-label="Peltra"
      // biome-ignore lint/security/noDangerouslySetInnerHtml: the app's own file
      dangerouslySetInnerHTML={{ __html: splashSvg }}
    />
  );
}
