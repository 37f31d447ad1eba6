import { selectBanners } from '#/services/operationalConfig';
import { AppImage } from '#/widgets/image/AppImage';
import { openInteractionWebPage } from '../routes';
import styles from './discover.module.css';
import { useOperationalConfig } from './useOperationalConfig';

/** What the operators point to, below the app's motto. As high without banners. */
export function HomeBanners() {
  const config = useOperationalConfig();
  const banners = config ? selectBanners(config, Date.now()) : [];
  return (
    <header className={styles.header}>
      <h1 className={styles.motto}>Peltra，一起玩</h1>
      <ul className={styles.banners}>
        {banners.map(({ img, index, targetUrl }) => (
          <li key={index}>
            <button
              type="button"
              aria-label={`横幅 ${index + 1}`}
              onClick={() => openInteractionWebPage({ pageUrl: targetUrl, showProgress: true })}
            >
              <AppImage className={styles.banner} src={img?.url} />
            </button>
          </li>
        ))}
      </ul>
    </header>
  );
}
