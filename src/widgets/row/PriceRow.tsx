import { formatYuan } from '../format/price';
import { FormRow } from './FormRow';
import styles from './priceRow.module.css';

interface PriceRowProps {
  title: string;
  /** What one costs, in fen. */
  price: number;
  count?: number;
}

/** What is to be paid; for several of a kind also how the sum comes about. */
export function PriceRow({ title, price, count = 1 }: PriceRowProps) {
  const sum = (
    <span className={styles.price}>
      {count > 1 && (
        <small>
          ¥{formatYuan(price)} × {count}
        </small>
      )}
      <strong>¥{formatYuan(price * count)}</strong>
    </span>
  );
  return <FormRow title={title} value={sum} />;
}
