/*
 * Shows the goods on sale in a grid and sells them through the exchange sheet. A tap on a tile
 * opens that sheet, and the page waits for its result. A purchase is remembered for the page's own
 * result, and the list is refreshed after each closed sheet. While the first list loads,
 * placeholders fill the same grid.
 */
import { useRef } from 'react';
import { usePageResult } from '#/navigation/pageHooks';
import type { ShelvesGoods } from '#/proto/gen/shelves_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { ShopSheet } from '../ShopSheet';
import { CoinBalanceChip } from '../shared/CoinBalanceChip';
import { openExchangeSheet } from './ExchangeSheet';
import { GoodsTile } from './GoodsTile';
import { ShopViewModel } from './ShopViewModel';
import styles from './shop.module.css';

/** The shop with food for pets. Prices are in coins. */
export default function ShopPage() {
  const model = usePageViewModel(() => new ShopViewModel());
  // A ref is enough, since nothing on the page displays it. The page result is passed as a
  // function, so it reads the current value rather than that of the first render.
  const hasBought = useRef(false);
  usePageResult(() => hasBought.current);

  async function offer(goods: ShelvesGoods) {
    // Never set back to false: one purchase counts, even if a later sheet is closed without
    // buying.
    if (await openExchangeSheet(goods)) hasBought.current = true;
    // After a refusal, the goods may be sold out or have another price.
    void model.refreshQuietly();
  }

  return (
    <ShopSheet title="商城" leading={<CoinBalanceChip tone="light" />}>
      <div className={styles.shelves}>
        <ViewModelHost
          model={model}
          loading={<ShelvesSkeleton />}
          empty={<EmptyStateView title="还没有商品" message="正在上新更多商品～" />}
        >
          {(goodsOnSale) => (
            <ul className={styles.grid}>
              {goodsOnSale.map((goods) => (
                <li key={goods.id}>
                  <GoodsTile goods={goods} onChoose={() => offer(goods)} />
                </li>
              ))}
            </ul>
          )}
        </ViewModelHost>
      </div>
    </ShopSheet>
  );
}

/**
 * Reuses the classes of the real grid and tiles, so that the layout hardly moves when the goods
 * replace the six placeholders.
 */
const ShelvesSkeleton = () => (
  <Skeleton className={styles.grid} count={6}>
    <div className={styles.tile}>
      <div className={styles.pictureBox}>
        <AppImage src={undefined} width={46} height={46} radius={12} />
      </div>
      <span className={styles.name}>
        <SkeletonText width="100%" />
      </span>
    </div>
  </Skeleton>
);
