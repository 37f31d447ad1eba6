/*
 * Draws one product of the shop as a button with picture, rarity, bundle size, name and price. It
 * holds no state and leaves the reaction to a tap to its parent.
 */
import type { ShelvesGoods } from '#/proto/gen/shelves_pb';
import { RarityLabel } from '#/together/pet/shared/PetBadges';
import { AppImage } from '#/widgets/image/AppImage';
import { CoinAmount } from '../shared/CoinAmount';
import { readCoins } from '../shared/coinWallet';
import { itemTypeOf, pictureOf } from './pictureOf';
import styles from './shop.module.css';

interface GoodsTileProps {
  goods: ShelvesGoods;
  onChoose: () => void;
}

/**
 * Goods that aren't an item type have no rarity of their own, so the label gets 0. The price is
 * converted by readCoins, as in the exchange sheet.
 */
export function GoodsTile({ goods, onChoose }: GoodsTileProps) {
  return (
    <button type="button" className={styles.tile} onClick={onChoose}>
      <span className={styles.pictureBox}>
        <AppImage src={pictureOf(goods)} width={46} height={46} fit="contain" />
        <RarityLabel rarity={itemTypeOf(goods)?.rarity ?? 0} className={styles.rarity} />
        <span className={styles.count}>x{goods.bundleCount}</span>
      </span>
      <span className={styles.name}>{goods.name}</span>
      <span className={styles.price}>
        <CoinAmount coins={readCoins(goods.bundlePrice)} iconSize={16} />
      </span>
    </button>
  );
}
