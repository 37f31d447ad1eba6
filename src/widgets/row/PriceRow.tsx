import { formatYuan } from '../format/price';
import { FormRow } from './FormRow';
import styles from './priceRow.module.css';

interface PriceRowProps {
  title: string;
  /** The price of one, in fen. */
  price: number;
  count?: number;
}

/** Shows the total; for more than one also the calculation. */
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
