/*
 * Shows the lower end of a price range, yuan and fen in separate styles, with a unit that tells a
 * single price from a starting price.
 */
import { formatYuan } from '#/widgets/format/price';
import type { CampaignPriceRange } from './priceRange';
import styles from './priceTag.module.css';

/** The price of one place, on a sticker of 80 × 80. */
export function PriceTag({ range: { min, max } }: { range: CampaignPriceRange }) {
  // Without a decimal point `fen` is undefined and its span is left out.
  const [yuan = '', fen] = formatYuan(min).split('.');
  return (
    <p className={styles.tag} data-digits={Math.min(yuan.length, 5)}>
      <span className={styles.yuan}>{yuan}</span>
      {fen && <span className={styles.fen}>.{fen}</span>}
      <span className={styles.unit}>{min === max ? '元/人' : '元起/人'}</span>
    </p>
  );
}
