import { PageTitle } from '#/navigation/PageTitle';
import { OperationalBanners } from '../shared/OperationalBanners';
import styles from './discover.module.css';

/** The header with the banners. Has the same height without banners. */
export function HomeBanners() {
  return (
    <header className={styles.header}>
      <PageTitle className={styles.motto}>Peltra，一起玩</PageTitle>
      <OperationalBanners />
    </header>
  );
}
