/*
 * Defines the route of the ticket wallet, how its arguments are read from the query, and a typed
 * way to open it.
 */
import { openRoute } from '#/navigation/openRoute';
import { readFlag } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';

export interface TicketWalletRouteArgs {
  campaignID?: string;
  participantId?: string;
  isArchivedTickets: boolean;
}

export const ticketWalletRoute: PageRouteDef<TicketWalletRouteArgs> = {
  prefix: '/',
  name: 'ticket_wallet',
  // Imported on demand, so the page's code is loaded only when the route needs it.
  page: () => import('./wallet/TicketWalletPage'),
  // A missing parameter reads as null, which becomes undefined to fit the optional arguments.
  readArgs: ({ query }) => ({
    campaignID: query.get('campaignID') ?? undefined,
    participantId: query.get('participantId') ?? undefined,
    isArchivedTickets: readFlag(query, 'isArchivedTickets'),
  }),
};

export const openTicketWallet = (args: TicketWalletRouteArgs) => openRoute(ticketWalletRoute, args);
