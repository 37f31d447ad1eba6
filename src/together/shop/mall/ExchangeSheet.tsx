/*
 * Lets the user choose a number of bundles and pay for them with coins, in an overlay above the
 * shop. The sheet only collects the quantity: exchangeGoods checks the balance, sends the purchase
 * and shows its result. Its outcome travels through answer to openExchangeSheet, which waits for
 * the overlay. The sheet also follows two shared values, the coin balance and the exchange that
 * still lacks an answer.
 */
import { useId, useRef, useState } from 'react';
import { navigation } from '#/navigation/navigator';
import { useLeavePage } from '#/navigation/pageHooks';
import { useKeyboardRoom } from '#/platform/keyboard/keyboardInset';
import type { ShelvesGoods } from '#/proto/gen/shelves_pb';
import closeUrl from '#/widgets/assets/ic_close_trans.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { isPayable } from '#/widgets/format/price';
import { AppImage } from '#/widgets/image/AppImage';
import { showTextToast } from '#/widgets/toast/toasts';
import { useValue } from '#/widgets/viewModel/hooks';
import { openRecharge } from '../routes';
import { CoinAmount } from '../shared/CoinAmount';
import { coinBalance, readCoins } from '../shared/coinWallet';
import { type ExchangeOutcome, exchangeGoods, lostExchange } from './exchangeGoods';
import { countAffordable, limitQuantity, quantityDigits } from './exchangeRules';
import styles from './exchangeSheet.module.css';
import { pictureOf } from './pictureOf';

/**
 * Sells bundles of the goods, or opens the recharge when the user has too few coins. Resolves with true after a
 * purchase.
 */
export async function openExchangeSheet(goods: ShelvesGoods): Promise<boolean> {
  // Waits until the sheet is gone. A tap beside it doesn't close it, so a typed quantity isn't
  // lost by accident.
  const outcome = await navigation.pushOverlay<ExchangeOutcome>(<ExchangeSheet goods={goods} />, {
    barrier: 'var(--color-barrier)',
    closesOnBarrierTap: false,
  });
  // The recharge isn't awaited: the caller gets false at once, even if the user buys coins
  // afterwards.
  if (outcome === 'tooFewCoins') void openRecharge();
  return outcome === 'bought';
}

/**
 * The buttons beside the field also work while it is empty: Number('') is 0, so both lead to 1.
 * Minus never goes below 1.
 */
function ExchangeSheet({ goods }: { goods: ShelvesGoods }) {
  const titleId = useId();
  const stage = useRef<HTMLDivElement>(null);
  useKeyboardRoom(stage);
  const answer = useAnswer<ExchangeOutcome>();
  const leavePage = useLeavePage();
  // While an answer is missing, the button offers to check the balance. Its tap still calls
  // exchangeGoods, which then settles the earlier exchange instead of buying these goods. The
  // button therefore stays enabled even for an unpayable price.
  const isAnswerMissing = useValue(lostExchange) !== undefined;
  const balance = useValue(coinBalance);
  // Kept as text, because the field may be empty while the user types.
  const [quantity, setQuantity] = useState('1');
  const price = readCoins(goods.bundlePrice);

  /** Selects a quantity that the user can afford, and returns its text for the field. */
  function choose(wanted: number): string {
    // An unknown balance counts as 0 affordable bundles, which limitQuantity treats as no limit.
    // With a balance of 2500 and a price of 1000, 2 bundles are affordable, so a wanted 5 becomes
    // 2 and the toast names the maximum.
    const affordable = balance === undefined ? 0 : countAffordable(balance, price);
    const limited = limitQuantity(wanted, affordable);
    if (limited < wanted) showTextToast(`最大值为${affordable}`);
    setQuantity(String(limited));
    return String(limited);
  }

  function type(field: HTMLInputElement) {
    // Pasted or typed characters other than digits are dropped, and Number removes leading zeros:
    // "0a7" becomes "07" and then 7.
    const digits = field.value.replace(/\D/g, '');
    // Set the field directly: if the limited quantity equals the previous one, nothing is rendered.
    field.value = digits && choose(Number(digits));
    // A cleared field stays empty instead of jumping to 0, so that another number can be typed.
    if (!digits) setQuantity('');
  }

  async function exchange() {
    // The field accepts an empty text and 0 while typing, so both are rejected only here, before
    // anything is sent.
    if (!quantity) return showTextToast('数量不能为空');
    if (quantity === '0') return showTextToast('数量至少为1');
    const outcome = await exchangeGoods(goods, Number(quantity));
    // Any outcome but "open" closes the sheet. After "open", the chosen quantity remains for
    // another try.
    if (outcome !== 'open') answer(outcome);
  }

  return (
    <div
      ref={stage}
      className={styles.stage}
      // A question: the second tap of a double tap on the goods must not buy them.
      role="alertdialog"
      aria-modal="true"
      aria-labelledby={titleId}
    >
      <div className={styles.card}>
        <div className={styles.picture}>
          <AppImage src={pictureOf(goods)} width={52} height={52} fit="contain" />
          <span className={styles.count}>x{goods.bundleCount}</span>
        </div>
        <h2 id={titleId} className={styles.name}>
          {goods.name}
        </h2>
        <p className={styles.description}>{goods.desc}</p>
        <fieldset className={styles.quantity} aria-label="数量">
          <button
            type="button"
            aria-label="减少"
            onClick={() => choose(Math.max(1, Number(quantity) - 1))}
          >
            −
          </button>
          <input
            type="text"
            inputMode="numeric"
            autoComplete="off"
            aria-label="数量"
            maxLength={quantityDigits}
            value={quantity}
            onChange={({ currentTarget }) => type(currentTarget)}
          />
          <button type="button" aria-label="增加" onClick={() => choose(Number(quantity) + 1)}>
            +
          </button>
        </fieldset>
        <PillButton
          size="medium"
          tone="dark"
          disabled={!isPayable(price) && !isAnswerMissing}
          onClick={exchange}
        >
          {isAnswerMissing ? '核对余额' : <CoinAmount coins={price * Number(quantity)} />}
        </PillButton>
      </div>
      <IconButton src={closeUrl} name="关闭" size={32} onClick={leavePage} />
    </div>
  );
}
