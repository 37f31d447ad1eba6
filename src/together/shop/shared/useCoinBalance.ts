import { useEffect } from 'react';
import { usePageVisibility } from '#/navigation/pageHooks';
import { useValue } from '#/widgets/viewModel/hooks';
import { coinBalance, refreshCoinBalance } from './coinWallet';

/**
 * What the person can spend, asked anew whenever they have the calling page before them: a payment may
 * have arrived while they were elsewhere.
 */
export function useCoinBalance(): number | undefined {
  const isVisible = usePageVisibility();
  useEffect(() => {
    if (isVisible) void refreshCoinBalance();
  }, [isVisible]);
  return useValue(coinBalance);
}
