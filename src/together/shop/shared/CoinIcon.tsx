import { Coins } from 'lucide-react';

export const CoinIcon = ({ size = 20 }: { size?: number }) => (
  <Coins size={size} role="img" aria-label="P币" />
);
