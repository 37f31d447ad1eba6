import { shelvesClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { requestContext } from '#/data/requestContext';
import { ValueNotifier, type ValueReader } from '#/services/notifier';
import { noValue } from '#/widgets/format/numbers';
import { readFen } from '#/widgets/format/price';
import { showLoadFailure } from '#/widgets/toast/toasts';

const balance = new ValueNotifier<number | undefined>(undefined);
const loads = new LoadOrder();

/** The current user's balance in hundredths of a coin, shared by all pages. Undefined until it is loaded. */
export const coinBalance: ValueReader<number | undefined> = balance;

/** Loads the balance. Throws after a failure and after a log-out. */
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

/** For pages that show the balance. After a failure they keep the old one. */
export async function refreshCoinBalance(): Promise<void> {
  try {
    await loadCoinBalance();
  } catch (error) {
    console.debug('no balance:', error);
    if (balance.getValue() === undefined) showLoadFailure();
  }
}

/**
 * Polls until the balance differs from `before`, since payments and purchases may arrive late. Makes one request more
 * than there are pauses.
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
    // Another user may have logged in.
    sessionEnd.throwIfAborted();
    coins = await loadCoinBalance();
  }
  return coins;
}

/** The backend writes coins like money, with two decimals. */
export const readCoins = readFen;

/** Rounds to whole coins, a half up. */
export const formatCoins = (hundredths = Number.NaN): string =>
  Number.isFinite(hundredths) ? String(Math.round(hundredths / 100)) : noValue;

function forgetBalance(): void {
  balance.setValue(undefined);
}
