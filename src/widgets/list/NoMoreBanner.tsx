import bannerUrl from '../assets/list_end_banner.svg';
import styles from './list.module.css';

/** A landscape at the foot of a list that has come to its end. */
export function NoMoreBanner() {
  return <img className={styles.banner} src={bannerUrl} alt="没有更多了" />;
}
