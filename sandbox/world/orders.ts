import type {
  ParticipantSignInStatus,
  ParticipatedRecordKind,
} from '#/proto/gen/peltra/participant_pb';
import type { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';

/** The values are those of the messages. */
export enum OrderStatus {
  Created = 100,
  Paid = 200,
  Cancelled = 400,
  /** All tickets were refunded. */
  Closed = 600,
}

/** Tickets that were bought together. The wallet shows them as a bundle. */
export interface Order {
  /** Digits only: some messages carry it as a number. */
  id: string;
  campaignId: string;
  buyerId: string;
  status: OrderStatus;
  /** For all tickets, in fen. */
  price: number;
  /** On the waiting list, until there are places for all its tickets. */
  isWaiting: boolean;
  createdAt: number;
  /** The deadline for the payment. After it, the places become free again. */
  payBy: number;
  /** 0 before the payment. Decides the order of the waiting list. */
  paidAt: number;
  /** People whom the buyer wants to insure. */
  identityIds?: string[];
}

export interface Ticket {
  id: string;
  orderId: string;
  campaignId: string;
  /** The person who takes part: the buyer, or a friend who took the ticket. */
  holderId: string;
  /** The holder's participation. */
  participationId: string;
  state: TicketInfo_State;
  /** In fen, as is what was paid back. */
  price: number;
  paidBack: number;
  /** The code with which a friend can take the ticket. Empty when it isn't offered. */
  code: string;
  /** The deadline for a full refund that the buyer was promised, if the campaign was moved. */
  promisedUntil?: number;
}

/** The insurance and check-in of a ticket's holder. */
export interface Participation {
  id: string;
  campaignId: string;
  personId: string;
  /** Empty without a policy. */
  policyNo: string;
  signIn: ParticipantSignInStatus;
}

/** A notice about an order for one side: the participant or the club. */
export interface OrderNews {
  id: string;
  /** A person, or a club for all its staff. */
  readerId: string;
  kind: ParticipatedRecordKind;
  /** For the staff, the person's name is added before it. */
  title: string;
  orderId: string;
  /** The person that it is about. */
  personId: string;
  participationId: string;
  ticketCount: number;
  /** In fen, for these tickets, as is the refund. */
  price: number;
  paidBack: number;
  /** The reason that one side gives the other. */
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
