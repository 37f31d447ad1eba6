import { formatDecimal } from '#/widgets/format/price';
import styles from './amount.module.css';

interface AmountProps {
  /** A decimal text. */
  value: string;
  sign?: string;
  size?: 'row' | 'card' | 'page';
}

/** Money of which the whole yuan stand out. */
export function Amount({ value, sign = '￥', size = 'row' }: AmountProps) {
  const [yuan, fen] = formatDecimal(value).split('.');
  return (
    <span className={styles.amount} data-size={size}>
      {sign}
      <b>{yuan}</b>
      {fen && `.${fen}`}
    </span>
  );
}
