import { useEffect } from 'react';
import { usePageVisibility } from '#/navigation/pageHooks';
import { useValue } from '#/widgets/viewModel/hooks';
import { coinBalance, refreshCoinBalance } from './coinWallet';

/** The balance, reloaded whenever the page becomes visible: a payment may have arrived meanwhile. */
export function useCoinBalance(): number | undefined {
  const isVisible = usePageVisibility();
  useEffect(() => {
    if (isVisible) void refreshCoinBalance();
  }, [isVisible]);
  return useValue(coinBalance);
}
