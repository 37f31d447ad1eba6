import styles from './amount.module.css';

interface AmountProps {
  /** A decimal text, shown as it comes. */
  value: string;
  sign?: string;
  size?: 'row' | 'card' | 'page';
}

/** Money of which the whole yuan stand out. */
export function Amount({ value, sign = '￥', size = 'row' }: AmountProps) {
  const [yuan, fen] = value.split('.');
  return (
    <span className={styles.amount} data-size={size}>
      {sign}
      <b>{yuan}</b>
      {fen && `.${fen}`}
    </span>
  );
}
