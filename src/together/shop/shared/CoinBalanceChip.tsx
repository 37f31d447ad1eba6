import { CirclePlus } from 'lucide-react';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { useValue } from '#/widgets/viewModel/hooks';
import { openRecharge } from '../routes';
import { CoinIcon } from './CoinIcon';
import { coinBalance, formatCoins } from './coinWallet';
import styles from './shopEntry.module.css';

/** What the person can spend, and the way to more. */
export function CoinBalanceChip({ tone }: { tone: 'dark' | 'light' }) {
  const balance = formatCoins(useValue(coinBalance));
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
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
