import { clubSubscriptionClient, peltraClient } from '#/data/clients';
import { AppException, isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { OrderStatus } from '#/payment/shared/orderStatus';
import type { DuePayment } from '#/payment/shared/payOrder';
import type { GetStatusResponse, Plan } from '#/proto/gen/subscription_pb';
import { tellChange } from '#/services/changes';
import { readFen } from '#/widgets/format/price';
import { endOfSubscription, fetchSubscriptionStatus } from '../shared/professionalEdition';

interface UnpaidOrders {
  /** The end of the edition when the first order was created. */
  endsAt: number;
  /** Order ids by plan id. */
  orderIds: Record<string, string>;
}

/**
 * The unpaid orders of one club. The app isn't told about a payment: it is known by the end of the edition, which is
 * later than before. An active edition proves nothing, since it may be the old one.
 */
export class PlanOrders {
  /** Keep the box of this user: they may log out before an answer arrives. */
  private readonly cache: KeyValueBox = userKeyValueCache.box;
  private readonly key: string;

  constructor(private readonly clubId: string) {
    this.key = `unpaid_plan_orders_of:${clubId}`;
  }

  /** True if one of the orders has been paid. Then forgets them all and tells the other pages. */
  async checkPaid(status?: GetStatusResponse): Promise<boolean> {
    const unpaid = await this.read();
    if (!unpaid) return false;
    const endsAt = endOfSubscription(status ?? (await fetchSubscriptionStatus(this.clubId)));
    if (endsAt <= unpaid.endsAt) return false;
    await this.cache.removeKeyValue(this.key);
    tellChange('club', this.clubId);
    return true;
  }

  /** Returns the plan's existing order if it can still be paid at the same price. Otherwise creates a new one. */
  async findOrCreate({ id: planId, price }: Plan): Promise<DuePayment> {
    const { clubId } = this;
    const amount = readFen(price);
    const unpaid = await this.read();
    const { [planId]: knownId, ...others } = unpaid?.orderIds ?? {};
    // The user may have paid for another plan. This throws if it is so, or if the backend can't tell.
    for (const otherId of Object.values(others)) await isPayable(otherId, amount);
    if (knownId && (await isPayable(knownId, amount))) return describePayment(knownId, amount);

    const endsAt = unpaid?.endsAt ?? endOfSubscription(await fetchSubscriptionStatus(clubId));
    const { orderIdText } = await clubSubscriptionClient().callCreatePlanOrder(
      { planId },
      { clubId, timeoutMs: onceOnlyTimeoutMs },
    );
    if (!orderIdText) throw new AppException('订单没有生成，请稍后再试');
    const orderIds = { ...unpaid?.orderIds, [planId]: orderIdText };
    await this.cache.putKeyValue(this.key, { endsAt, orderIds });
    return describePayment(orderIdText, amount);
  }

  private async read(): Promise<UnpaidOrders | undefined> {
    return (await this.cache.getKeyValue(this.key)) as UnpaidOrders | undefined;
  }
}

const describePayment = (orderId: string, amount: number): DuePayment => ({
  orderId,
  amount,
  recipientName: 'Peltra',
});

/** False if the backend doesn't know the order any more. Throws if it is paid. */
async function isPayable(orderId: string, amount: number): Promise<boolean> {
  try {
    const { status, totalPrice } = await peltraClient().callGetOrderInfo({ orderId });
    // The edition follows the payment a little later.
    if (status === OrderStatus.pay) throw new AppException('付款已经收到，请稍后再看');
    return status === OrderStatus.create && readFen(totalPrice) === amount;
  } catch (error) {
    if (isRefusal(error)) return false;
    throw error;
  }
}
