/*
 * Shows the balance as a button that leads to the recharge. The number comes from the balance
 * shared by all pages, so a reload started elsewhere updates it too.
 */
import { CirclePlus } from 'lucide-react';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { openRecharge } from '../routes';
import { CoinIcon } from './CoinIcon';
import { formatCoins } from './coinWallet';
import styles from './shopEntry.module.css';
import { useCoinBalance } from './useCoinBalance';

/** The user's balance. A tap opens the recharge. */
export function CoinBalanceChip({ tone }: { tone: 'dark' | 'light' }) {
  // Formatted once, for both the visible text and the aria-label.
  const balance = formatCoins(useCoinBalance());
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
  // One user ID from the app shell gets no chip at all. This return has to stay below
  // useCoinBalance, because React needs the same hooks in each render.
  if (ownId === getService(AppShellService).saleFreeUserId) return null;
  return (
    <button
      type="button"
      className={styles.chip}
      data-tone={tone}
      aria-label={`P币余额 ${balance}，充值`}
      onClick={() => openRecharge()}
    >
      <CoinIcon />
      <span className={styles.balance}>{balance}</span>
      <CirclePlus size={20} />
    </button>
  );
}
