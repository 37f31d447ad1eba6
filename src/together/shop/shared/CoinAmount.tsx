/*
 * Draws the coin icon and an amount in whole coins: 1250 hundredths show as 13, and undefined
 * shows as "--".
 */
import { CoinIcon } from './CoinIcon';
import styles from './coinAmount.module.css';
import { formatCoins } from './coinWallet';

interface CoinAmountProps {
  /** In hundredths of a coin. */
  coins: number | undefined;
  iconSize?: number;
}

export const CoinAmount = ({ coins, iconSize = 20 }: CoinAmountProps) => (
  <span className={styles.amount}>
    <CoinIcon size={iconSize} />
    {formatCoins(coins)}
  </span>
);
