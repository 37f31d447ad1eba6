/*
 * Loads the goods of the shop and keeps those that are released and have a price.
 */
import { shelvesClient } from '#/data/clients';
import { type ShelvesGoods, Status } from '#/proto/gen/shelves_pb';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { readCoins } from '../shared/coinWallet';

export class ShopViewModel extends PagedListViewModel<ShelvesGoods[]> {
  protected async load(): Promise<ShelvesGoods[]> {
    const { shelvesGoods } = await shelvesClient().callListShelvesGoods();
    // The filter runs after loading, so a list with only unreleased or unpriced goods ends up
    // empty.
    return shelvesGoods.filter(isForSale);
  }
}

/** Goods without a price can't be paid for, so they are hidden. */
const isForSale = ({ status, bundlePrice }: ShelvesGoods): boolean =>
  status === Status.RELEASED && readCoins(bundlePrice) > 0;
