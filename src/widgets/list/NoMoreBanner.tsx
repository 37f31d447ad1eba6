import bannerUrl from '../assets/list_end_banner.svg';
import styles from './list.module.css';

/** A landscape below the last page of a list. */
export function NoMoreBanner() {
  return <img className={styles.banner} src={bannerUrl} alt="没有更多了" />;
}
