/*
 * Shows the way into the shop once the backend has been asked whether it is open. Until then
 * nothing is drawn, and as the balance chip isn't mounted either, it requests no balance.
 */
import { useEffect, useState } from 'react';
import { FeatureControlService } from '#/services/featureControl';
import { getService } from '#/services/locator';
import shopUrl from '../assets/ic_mall.svg';
import { openShop } from '../routes';
import { CoinBalanceChip } from './CoinBalanceChip';
import styles from './shopEntry.module.css';

/** Buttons for the shop and the recharge. Renders nothing while the backend has closed the shop. */
export function ShopEntry() {
  // Starts closed, so the buttons never flash up for a closed shop.
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => {
    checkShopOpen().then(setIsOpen);
  }, []);
  if (!isOpen) return null;
  return (
    <div className={styles.entry}>
      <button type="button" className={styles.shop} aria-label="商城" onClick={() => openShop()}>
        <img src={shopUrl} width={32} height={32} alt="" />
      </button>
      <CoinBalanceChip tone="dark" />
    </div>
  );
}

async function checkShopOpen(): Promise<boolean> {
  try {
    const { disableFeatures } = await getService(FeatureControlService).fetchFeatureControl();
    // A missing list or flag counts as open; only a set flag closes the shop.
    return !disableFeatures?.togetherMall;
  } catch (error) {
    console.debug('failed to check whether the shop is open:', error);
    // A failed request counts as closed and never rejects, so the caller needs no catch.
    return false;
  }
}
