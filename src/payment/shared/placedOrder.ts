import { peltraClient } from '#/data/clients';
import type { GetOrderInfoResponse } from '#/proto/gen/peltra/order_pb';
import { readFen } from '#/widgets/format/price';

export interface PlacedOrder {
  id: string;
  /** One of `OrderStatus`, or another number. */
  status: number;
  ticketCount: number;
  /** In fen. */
  totalPrice: number;
  participantId: string;
}

export async function loadOrder(orderId: string): Promise<PlacedOrder> {
  return readOrder(orderId, await peltraClient().callGetOrderInfo({ orderId }));
}

const readOrder = (id: string, info: GetOrderInfoResponse): PlacedOrder => ({
  id,
  status: info.status,
  ticketCount: info.ticketNum,
  totalPrice: readFen(info.totalPrice),
  participantId: info.participantId,
});

/** What one ticket has cost, in fen: the organiser may have changed the price since. */
export const computeTicketPrice = ({ totalPrice, ticketCount }: PlacedOrder): number =>
  Math.round(totalPrice / ticketCount);
