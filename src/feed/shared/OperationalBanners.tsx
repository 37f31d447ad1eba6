/*
 * Turns the operational configuration into a list of image buttons, each of which opens its target
 * page with a progress display.
 */
import { selectBanners } from '#/services/operationalConfig';
import { AppImage } from '#/widgets/image/AppImage';
import { openInteractionWebPage } from '../routes';
import styles from './operationalBanners.module.css';
import { useOperationalConfig } from './useOperationalConfig';

/** The current banners of the configuration, in a row. Renders nothing without banners. */
export function OperationalBanners({ className = '' }: { className?: string }) {
  const config = useOperationalConfig();
  // The time is read at each render. Nothing here renders again just because time passes.
  const banners = config ? selectBanners(config, Date.now()) : [];
  // Also covers the time before there is a configuration.
  if (banners.length === 0) return null;
  return (
    <ul className={`${styles.banners} ${className}`}>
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
  );
}
