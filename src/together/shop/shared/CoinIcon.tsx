/*
 * Draws the coin as a square image, 20 pixels wide by default.
 */
import coinUrl from '../assets/ic_coin.svg';

export const CoinIcon = ({ size = 20 }: { size?: number }) => (
  <img src={coinUrl} width={size} height={size} alt="P币" />
);
