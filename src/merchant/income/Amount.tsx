import styles from './amount.module.css';

interface AmountProps {
  /** A decimal number as text, shown unchanged. */
  value: string;
  sign?: string;
  size?: 'row' | 'card' | 'page';
}

/** An amount of money with larger yuan than fen. */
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
