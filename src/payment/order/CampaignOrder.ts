import { peltraClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { OrderStatus } from '../shared/orderStatus';
import { loadOrder, type PlacedOrder } from '../shared/placedOrder';
import { findUnpaid, listOwnStatuses } from './placeOrderData';

interface Purchase {
  ticketCount: number;
  /** True for places on the waiting list. */
  isWaiting: boolean;
  /** The person's orders when they decided to buy. */
  knownOrderIds: readonly string[];
}

/**
 * An order that is placed only once. A request for an order has no id, its answer may get lost, and another tab may order,
 * too. So this looks for an order before each request and after a failed one.
 */
export class CampaignOrder {
  /** Undefined until there is an order. */
  id: string | undefined;
  /** The person's earlier orders, while a request may have made a new one that `place` hasn't returned yet. */
  olderIds: readonly string[] | undefined;
  /** The order if it needs no payment. It isn't read again: the backend may still call it unpaid for a moment. */
  private settled: PlacedOrder | undefined;

  /** Each request calls `keep`, to store `olderIds`. With them, the order is found after a reload. */
  constructor(
    private readonly campaignId: string,
    private readonly keep: () => void,
  ) {}

  /** False until `place` has returned, also after a reload. An order that was there before needs no `place`. */
  get isPlaced(): boolean {
    return this.id !== undefined && !this.olderIds;
  }

  /** Returns the new order. It is from elsewhere if another tab or phone has made it. */
  async place(purchase: Purchase): Promise<{ order: PlacedOrder; isFromElsewhere: boolean }> {
    let isFromElsewhere = !this.olderIds;
    const olderIds = this.olderIds ?? purchase.knownOrderIds;
    let order = this.id ? await this.read() : await this.find(olderIds);
    if (!order) {
      this.olderIds = olderIds;
      this.keep();
      try {
        order = await this.request(purchase);
        isFromElsewhere = false;
      } catch (error) {
        order = await this.find(olderIds);
        // A refused request has made no order. One without an answer may have.
        isFromElsewhere &&= isRefusal(error);
        if (isFromElsewhere) this.olderIds = undefined;
        if (!order) throw error;
      }
    }
    this.id = order.id;
    this.olderIds = undefined;
    return { order, isFromElsewhere };
  }

  async read(): Promise<PlacedOrder> {
    return this.settled ?? (await loadOrder(this.id ?? ''));
  }

  private async request({ ticketCount, isWaiting }: Purchase): Promise<PlacedOrder> {
    const { campaignId } = this;
    const request = {
      campaignId,
      payTypeInt: 1,
      ticket: { campaignId, count: ticketCount, autoDeliverToBuyer: false },
      isOverbook: isWaiting,
    };
    const { orderId, participantId, skipPay } = await peltraClient().callJoinCampaign(request, {
      timeoutMs: onceOnlyTimeoutMs,
    });
    this.id = orderId;
    if (skipPay) {
      const status = OrderStatus.pay;
      this.settled = { id: orderId, status, ticketCount, totalPrice: 0, participantId };
    }
    return this.read();
  }

  /** Finds an unpaid order, or else one that is newer than these. */
  private async find(olderIds: readonly string[]): Promise<PlacedOrder | undefined> {
    const statuses = await listOwnStatuses(this.campaignId);
    const unpaid = findUnpaid(statuses);
    const newer = statuses.filter(({ orderId }) => !olderIds.includes(orderId));
    for (const { orderId } of unpaid ? [unpaid] : newer) {
      const order = await loadOwnOrder(orderId);
      if (order) return order;
    }
    return undefined;
  }
}

/** Undefined for a ticket from a friend: it belongs to the friend's order, which only the friend may read. */
const loadOwnOrder = (orderId: string): Promise<PlacedOrder | undefined> =>
  loadOrder(orderId).catch((error) => {
    if (isRefusal(error)) return undefined;
    throw error;
  });
