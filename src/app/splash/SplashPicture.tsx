import splashSvg from '../assets/splash.svg?raw';
import styles from './splash.module.css';

/** The launch screen's picture. Part of the page, it takes its place without a blank frame in between. */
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
