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

/** The paid price of one ticket, in fen. The campaign's price may have changed since. */
export const computeTicketPrice = ({ totalPrice, ticketCount }: PlacedOrder): number =>
  Math.round(totalPrice / ticketCount);
