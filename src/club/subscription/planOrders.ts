import { clubSubscriptionClient, peltraClient } from '#/data/clients';
import { CodedException, ErrorCode } from '#/data/errors';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { OrderStatus } from '#/payment/shared/orderStatus';
import type { DuePayment } from '#/payment/shared/payOrder';
import type { GetStatusResponse, Plan } from '#/proto/gen/subscription_pb';
import { tellChange } from '#/services/changes';
import { readFen } from '#/widgets/format/price';
import { endOfSubscription, fetchSubscriptionStatus } from '../shared/professionalEdition';

interface UnpaidOrders {
  /** When the edition ended at the time of the first order. */
  endsAt: number;
  /** By the plan's id. */
  orderIds: Record<string, string>;
}

/**
 * The orders of one club that wait for their payment. Nobody tells the app that an order is paid: the
 * edition then ends later than before. That it is open doesn't say so, since the old one may still run.
 */
export class PlanOrders {
  /** The person may log out before an answer comes. */
  private readonly cache: KeyValueBox = userKeyValueCache.box;
  private readonly key: string;

  constructor(private readonly clubId: string) {
    this.key = `unpaid_plan_orders_of:${clubId}`;
  }

  /** Whether one of them has been paid since. All are forgotten then, and all pages learn of it. */
  async checkPaid(status?: GetStatusResponse): Promise<boolean> {
    const unpaid = await this.read();
    if (!unpaid) return false;
    const endsAt = endOfSubscription(status ?? (await fetchSubscriptionStatus(this.clubId)));
    if (endsAt <= unpaid.endsAt) return false;
    await this.cache.removeKeyValue(this.key);
    tellChange('club', this.clubId);
    return true;
  }

  /** The order that the plan already has, as long as it can be paid for the same price; else a new one. */
  async findOrCreate({ id: planId, price }: Plan): Promise<DuePayment> {
    const { clubId } = this;
    const amount = readFen(price);
    const unpaid = await this.read();
    const knownId = unpaid?.orderIds[planId];
    if (knownId && (await isPayable(knownId, amount))) return describePayment(knownId, amount);

    const endsAt = unpaid?.endsAt ?? endOfSubscription(await fetchSubscriptionStatus(clubId));
    const { orderIdText } = await clubSubscriptionClient().callCreatePlanOrder(
      { planId },
      { clubId, timeoutMs: maxOnceOnlyMs },
    );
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

/** An order that the backend doesn't know any more is none to wait for. */
async function isPayable(orderId: string, amount: number): Promise<boolean> {
  try {
    const { status, totalPrice } = await peltraClient().callGetOrderInfo({ orderId });
    return status === OrderStatus.create && readFen(totalPrice) === amount;
  } catch (error) {
    if (error instanceof CodedException && error.code === ErrorCode.network) throw error;
    return false;
  }
}
