import type {
  ParticipantSignInStatus,
  ParticipatedRecordKind,
} from '#/proto/gen/peltra/participant_pb';
import type { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';

/** The numbers are those that calls carry. */
export enum OrderStatus {
  Created = 100,
  Paid = 200,
  Cancelled = 400,
  /** Everything has been paid back. */
  Closed = 600,
}

/** What somebody bought at once. Its tickets are the bundle in the wallet. */
export interface Order {
  /** Digits only: some messages carry it as a number. */
  id: string;
  campaignId: string;
  buyerId: string;
  status: OrderStatus;
  /** For all tickets, in fen. */
  price: number;
  /** Stands in the waiting list until enough places are free. */
  isWaiting: boolean;
  createdAt: number;
  /** Unpaid by then, it gives its places back. */
  payBy: number;
  /** 0 until then. The waiting list goes by it. */
  paidAt: number;
  /** Whom the buyer has named for the insurance; none before that. */
  identityIds?: string[];
}

export interface Ticket {
  id: string;
  orderId: string;
  campaignId: string;
  /** Who goes; not the buyer once the ticket has been passed on. */
  holderId: string;
  /** That of the holder. */
  participationId: string;
  state: TicketInfo_State;
  /** In fen, as is what was paid back. */
  price: number;
  paidBack: number;
  /** Whoever knows it may take the ticket; empty while nobody may. */
  code: string;
  /** Until when its buyer can leave at will, also if the campaign begins earlier than it did then. */
  promisedUntil?: number;
}

/** What is known of the person who goes with a ticket: insurance, presence. */
export interface Participation {
  id: string;
  campaignId: string;
  personId: string;
  /** Empty until an insurance has been claimed. */
  policyNo: string;
  signIn: ParticipantSignInStatus;
}

/** What one side is told about an order. */
export interface OrderNews {
  id: string;
  /** The person who takes part, or the club whose staff shall know. */
  readerId: string;
  kind: ParticipatedRecordKind;
  /** For the staff, the name of the person stands before it. */
  title: string;
  orderId: string;
  /** Whom it is about. */
  personId: string;
  participationId: string;
  ticketCount: number;
  /** Of these tickets, in fen, as is what was paid back. */
  price: number;
  paidBack: number;
  /** Set where one side may tell the other why. */
  reason?: string;
  createdAt: number;
  isRead: boolean;
}

export interface OrderWorld {
  orders: Order[];
  tickets: Ticket[];
  participations: Participation[];
  orderNews: OrderNews[];
}
