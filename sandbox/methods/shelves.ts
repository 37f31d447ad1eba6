/*
 * Serves the shop: the wallet of the caller, the goods to be had for coins, and the plans for
 * buying coins with money. Prices in coins go through describePrice, prices in money through
 * describeYuan. The two methods that change something leave the work to the wallet rules and pass
 * on the caller's id.
 */
import { ShelvesService } from '#/proto/gen/shelves_pb';
import { implement } from '../rpc.ts';
import { findKeeper } from '../rules/pets.ts';
import { exchangeCoins, orderCoins } from '../rules/wallet.ts';
import { coinPlans, goods } from '../world/shelves.ts';
import { describePrice } from './campaigns.ts';
import { describeItem } from './pets.ts';

/**
 * Keeps two decimals, so 2990 fen become "29.90" and 600 become "6.00".
 */
const describeYuan = (fen: number) => ({ value: (fen / 100).toFixed(2) });

export const shelvesMethods = implement(ShelvesService, {
  getWallet: (_, { database, person }) => ({
    wallet: { amount: describePrice(findKeeper(database, person.id).coins) },
  }),

  /** Includes goods that aren't for sale. The app leaves them out. */
  listShelvesGoods: (_, call) => ({
    shelvesGoods: goods.map(({ id, name, description, item, bundleCount, price, status }) => {
      // The described item is used twice: its icon is the picture of the goods, and the item
      // itself is sent as the choice.
      const itemType = describeItem(item, call);
      return {
        id,
        name,
        desc: description,
        bundlePrice: describePrice(price),
        bundleCount,
        status,
        pictureUrl: itemType.iconUrl,
        choice: { case: 'itemType' as const, value: itemType },
      };
    }),
  }),

  createGoodsExchange({ shelvesGoodsId, count }, { database, person }) {
    exchangeCoins(database, { personId: person.id, goodsId: shelvesGoodsId, count });
    return {};
  },

  // The icon depends on the place in coinPlans: the first plan gets /pictures/coins/1.svg.
  // Reordering the plans therefore moves the icons to other plans.
  listPeltraCoinExchangePlans: (_, call) => ({
    plans: coinPlans.map(({ id, coins, price, listPrice, discount }, index) => ({
      id,
      peltraCoinCount: coins,
      salesPrice: describeYuan(price),
      listPrice: describeYuan(listPrice),
      discountDescription: discount,
      iconUrl: call.link(`/pictures/coins/${index + 1}.svg`),
    })),
  }),

  createPeltraCoinPurchaseOrder({ planId }, { database, person }) {
    // One id serves as both the order's and the payment's.
    const { id } = orderCoins(database, person.id, planId, Date.now());
    return { orderId: id, payId: id };
  },
});
