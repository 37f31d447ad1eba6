import { shelvesClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { requestContext } from '#/data/requestContext';
import { ValueNotifier, type ValueReader } from '#/services/notifier';
import { noValue } from '#/widgets/format/numbers';
import { readFen } from '#/widgets/format/price';
import { showTextToast } from '#/widgets/toast/toasts';

const balance = new ValueNotifier<number | undefined>(undefined);
const loads = new LoadOrder();

/**
 * What the signed-in person can spend, in hundredths of a coin, for every page that shows it. Undefined
 * until the wallet has answered.
 */
export const coinBalance: ValueReader<number | undefined> = balance;

/** Asks the wallet. Failures reach the caller, and so does the end of the session. */
export async function loadCoinBalance(): Promise<number> {
  const isNewest = loads.begin();
  const { sessionEnd } = requestContext;
  sessionEnd.addEventListener('abort', forgetBalance, { once: true });
  const { wallet } = await shelvesClient().callGetWallet();
  sessionEnd.throwIfAborted();
  const coins = readCoins(wallet?.amount);
  if (isNewest()) balance.setValue(coins);
  return coins;
}

/** For a page that shows the balance: an older one is better than none. */
export async function refreshCoinBalance(): Promise<void> {
  try {
    await loadCoinBalance();
  } catch (error) {
    console.debug('no balance:', error);
    if (balance.getValue() === undefined) showTextToast('没有加载出来，请稍后重试');
  }
}

/**
 * What was paid or spent may reach the wallet a little later. Asks it before each pause and after the
 * last one, until the balance is another than before.
 */
export async function awaitOtherBalance(
  before: number,
  pausesMs: readonly number[],
): Promise<number> {
  const { sessionEnd } = requestContext;
  let coins = await loadCoinBalance();
  for (const pauseMs of pausesMs) {
    if (coins !== before) break;
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
    // The wallet would be somebody else's.
    sessionEnd.throwIfAborted();
    coins = await loadCoinBalance();
  }
  return coins;
}

/** Coins are counted as money is, in whole hundredths. */
export const readCoins = readFen;

/** Coins are shown whole, a half rounds up. */
export const formatCoins = (hundredths = Number.NaN): string =>
  Number.isFinite(hundredths) ? String(Math.round(hundredths / 100)) : noValue;

function forgetBalance(): void {
  balance.setValue(undefined);
}
