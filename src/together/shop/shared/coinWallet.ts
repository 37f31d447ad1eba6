import { shelvesClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { requestContext } from '#/data/requestContext';
import { ValueNotifier, type ValueReader } from '#/services/notifier';
import { readFen } from '#/widgets/format/price';
import { showTextToast } from '#/widgets/toast/toasts';

const balance = new ValueNotifier<number | undefined>(undefined);
const loads = new LoadOrder();

/**
 * What the signed-in person can spend, in hundredths of a coin, for every page that shows it. Undefined
 * until the wallet has answered.
 */
export const coinBalance: ValueReader<number | undefined> = balance;

/** Asks the wallet. Failures reach the caller. */
export async function loadCoinBalance(): Promise<number> {
  const isNewest = loads.begin();
  requestContext.sessionEnd.addEventListener('abort', forgetBalance, { once: true });
  const { wallet } = await shelvesClient().callGetWallet();
  const coins = readFen(wallet?.amount);
  if (isNewest()) balance.setValue(coins);
  return coins;
}

/** For a page that shows the balance: an older one is better than none. */
export async function refreshCoinBalance(): Promise<void> {
  try {
    await loadCoinBalance();
  } catch (error) {
    console.debug('no balance:', error);
    if (balance.getValue() === undefined) showTextToast('接口异常');
  }
}

/** Coins are shown whole, a half rounds up. */
export const formatCoins = (hundredths: number | undefined): string =>
  hundredths === undefined ? '--' : String(Math.round(hundredths / 100));

function forgetBalance(): void {
  loads.dispose();
  balance.setValue(undefined);
}
