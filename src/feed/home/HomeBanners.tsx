import { OperationalBanners } from '../shared/OperationalBanners';
import styles from './discover.module.css';

/** The header with the banners. Has the same height without banners. */
export function HomeBanners() {
  return (
    <header className={styles.header}>
      <h1 className={styles.motto}>Peltra，一起玩</h1>
      <OperationalBanners />
    </header>
  );
}
